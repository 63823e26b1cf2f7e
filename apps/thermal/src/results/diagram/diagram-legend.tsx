const CURVES = [
  ['temperature', 'Температура'],
  ['humidity', 'Относительная влажность φ'],
  ['vapor', 'Расчётное давление p, Па'],
  ['saturation', 'Предельное давление E, Па'],
] as const

export function DiagramLegend() {
  return (
    <ul className="diagram-legend">
      {CURVES.map(([curve, label]) => (
        <li key={curve}>
          <svg width={26} height={8} aria-hidden="true">
            <path className={`curve-${curve}`} d="M0 4H26" />
          </svg>
          {label}
        </li>
      ))}
      <li>
        <svg width={14} height={12} aria-hidden="true">
          <rect className="diagram-condensation" x={1} y={1} width={12} height={10} />
        </svg>
        Возможная конденсация
      </li>
    </ul>
  )
}
