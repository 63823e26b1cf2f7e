import type { ReferenceSection } from '@marlox/climate-selector'
import { MISSING_VALUE } from '@marlox/ui'

export function MoistureConditions({ section }: { section: ReferenceSection }) {
  if (!section.moisture) return null
  return (
    <table className="ui-table" aria-label="Условия эксплуатации по таблице 2 СП 50">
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
    </table>
  )
}
