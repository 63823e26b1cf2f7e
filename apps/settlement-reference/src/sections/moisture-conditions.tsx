/*
 * Renders the moisture conditions of a section as a table of room regimes, or nothing if the
 * section has none.
 */
import type { ReferenceSection } from '@marlox/climate-selector'
import { MISSING_VALUE } from '@marlox/ui'
import { SectionTable } from './section-table.tsx'

interface MoistureConditionsProps {
  section: ReferenceSection
  compact?: boolean
}

export function MoistureConditions({ section, compact = false }: MoistureConditionsProps) {
  if (!section.moisture) return null
  // The regime is the key of its row, so it must not repeat within a section. An empty condition
  // is shown by the common sign for a missing value.
  return (
    <SectionTable compact={compact} label="Условия эксплуатации по таблице 2 СП 50">
      <caption>Условия эксплуатации · табл. 2 СП 50</caption>
      <thead>
        <tr>
          <th scope="col">Режим помещения</th>
          <th scope="col">Условия</th>
        </tr>
      </thead>
      <tbody>
        {section.moisture.conditions.map(({ regime, condition }) => (
          <tr key={regime}>
            <th scope="row">{regime}</th>
            <td>{condition || MISSING_VALUE}</td>
          </tr>
        ))}
      </tbody>
    </SectionTable>
  )
}
