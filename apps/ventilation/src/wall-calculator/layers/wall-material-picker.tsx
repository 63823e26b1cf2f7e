import { normalizeClimateQuery } from '@marlox/climate-selector'
import { hasAllWords, type ThermalMaterial } from '@marlox/thermal-core'
import { SearchBox, useSearchBox } from '@marlox/ui'
import { Search } from 'lucide-react'
import { wallMaterials } from '../reference/materials.ts'

const ENTRY_LIMIT = 10
const textOf = ({ name, category }: ThermalMaterial) => `${name} ${category}`
const CUSTOM_ENTRY = { id: 'custom', name: '+ Свой материал', pressOnly: true }

interface WallMaterialPickerProps {
  material?: ThermalMaterial
  onSelect: (row: ThermalMaterial) => void
  onCustom: () => void
}

export function WallMaterialPicker({ material, onSelect, onCustom }: WallMaterialPickerProps) {
  const { close, box } = useSearchBox(material?.name ?? '')
  const wanted = normalizeClimateQuery(box.query)
  const begins = ({ name }: ThermalMaterial) => normalizeClimateQuery(name).startsWith(wanted)
  const withPhrase = wallMaterials.filter(row => normalizeClimateQuery(textOf(row)).includes(wanted))
  const found =
    withPhrase.length > 0 ? withPhrase : wallMaterials.filter(row => hasAllWords(textOf(row), wanted))
  const rows = found
    // Enter after "бетон" must not take "Газобетон".
    .toSorted((first, second) => Number(begins(second)) - Number(begins(first)))
    .slice(0, ENTRY_LIMIT)

  function choose(index: number) {
    const row = rows[index]
    if (row) onSelect(row)
    else onCustom()
    close()
  }

  return (
    <SearchBox
      {...box}
      label="Материал слоя"
      listLabel="Найденные материалы"
      icon={Search}
      options={[...rows.map(({ id, name, category }) => ({ id, name, detail: category })), CUSTOM_ENTRY]}
      onChoose={choose}
    />
  )
}
