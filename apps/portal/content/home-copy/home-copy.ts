/** The site's texts in one language. */
export interface HomeCopy {
  metadata: { title: string; description: string }
  /** Accessible name of the brand link. */
  home: string
  skip: string
  brandCaption: string
  tools: string
  language: string
  eyebrow: string
  title: string
  titleEnd: string
  prompt: string
  /** Accessible name of the orbit. */
  orbit: string
  /** Discipline id to the label on its button. */
  disciplines: Readonly<Record<string, string>>
  development: string
  preview: string
  platformStatus: string
  platformTitle: string
  platformTitleEnd: string
  paragraphs: readonly string[]
  principles: readonly { title: string; text: string }[]
  footer: string
  /** Stands in the footer where no counters are shown. */
  progress: string
}
