/** How the diagrams are shown. The report follows what the user chose for the screen. */
export interface ReportOptions {
  /** One diagram for each pattern with its multiplier, or one for each board. */
  schemeMode: 'compact' | 'full'
  /** Step marks above the boards (V1). */
  showMarks: boolean
  /** Step marks as a list inside the boards (V2); it wins over `showMarks`. */
  textView: boolean
}

export const DEFAULT_REPORT_OPTIONS: ReportOptions = {
  schemeMode: 'compact',
  showMarks: true,
  textView: false,
}
