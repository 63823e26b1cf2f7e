/*
 * Offers catalogue materials that match the typed text, followed by a fixed option for an own
 * material. The query and the open state belong to `useSearchBox`; the matches are worked out
 * again on each render, and only while the list is open.
 */
import { materialDisplayCategory, materialDisplayName, type ThermalMaterial } from '@marlox/thermal-core'
import { SearchBox, useSearchBox } from '@marlox/ui'
import { Search } from 'lucide-react'
import { materialEntries } from '../../library/material-entry.ts'
import { findEntries } from '../../library/search.ts'

const RESULT_LIMIT = 10
/**
 * `pressOnly` keeps Enter from choosing it, so a query without matches doesn't replace the
 * material by accident.
 */
const OWN_MATERIAL = { id: 'custom', name: '+ Свой материал', pressOnly: true }

interface LayerMaterialSearchProps {
  /** The material in use. */
  material?: ThermalMaterial
  onSelect: (material: ThermalMaterial) => void
  onCustom: () => void
  label: string
}

/** A small field that looks a material up in the catalogue by its name or category. */
export function LayerMaterialSearch({ material, onSelect, onCustom, label }: LayerMaterialSearchProps) {
  const { close, box } = useSearchBox(material?.name ?? '')
  const results = box.open ? findMaterials(box.query) : []

  // The own material stands right after the matches: with three of them its index is 3, where
  // `results` has nothing, and `onCustom` runs.
  function choose(index: number) {
    const chosen = results[index]
    if (chosen) onSelect(chosen)
    else onCustom()
    close()
  }

  return (
    <SearchBox
      {...box}
      label={label}
      listLabel="Найденные материалы"
      icon={Search}
      options={[
        ...results.map(result => ({
          id: result.id,
          name: materialDisplayName(result),
          detail: materialDisplayCategory(result),
        })),
        OWN_MATERIAL,
      ]}
      onChoose={choose}
    />
  )
}

function findMaterials(text: string): ThermalMaterial[] {
  // The assertion below holds only while each of `materialEntries` carries a material.
  return findEntries(materialEntries, text)
    .slice(0, RESULT_LIMIT)
    .map(entry => entry.material!)
}
