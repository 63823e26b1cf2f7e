import { byId, isTerminal } from '../document/lookup.ts'
import type { ProjectFile } from '../document/types.ts'
import { roundTo } from '../numbers.ts'
import { diffuserLossK, resultsBySegment, segmentLengthM } from './duct-measures.ts'
import { detectFittings } from './fittings.ts'
import { formatSectionLabel } from './sections.ts'
import type { BomItem, FittingKind, SegmentResult } from './types.ts'

const FITTING_NAMES: Record<FittingKind, string> = {
  transition: 'Переход',
  elbow: 'Отвод',
  tee: 'Тройник',
  wye: 'Косой тройник',
  cross: 'Крестовина',
  custom: 'Заказная соединительная деталь',
}

/** Ducts, fittings, inline components and diffusers, like items in one line. */
export function buildBillOfMaterials(
  project: ProjectFile,
  segmentResults: readonly SegmentResult[],
): BomItem[] {
  const lines = new Map<string, BomItem>()
  function add({ note, ...item }: BomItem): void {
    const line = lines.get(item.id)
    if (line) line.quantity += item.quantity
    else lines.set(item.id, note ? { ...item, note } : item)
  }

  for (const { segmentId, selectedSection } of segmentResults) {
    const segment = byId(project.segments).get(segmentId)!
    const label = formatSectionLabel(selectedSection)
    add({
      id: `duct-${label}-${segment.insulationMm}`,
      group: 'duct',
      name: `Воздуховод ${label}`,
      quantity: segmentLengthM(project, segment),
      unit: 'm',
      note: segment.insulationMm ? `изоляция ${segment.insulationMm} мм` : undefined,
    })
  }

  const results = resultsBySegment(segmentResults)
  const sized = project.segments.map(segment => ({
    ...segment,
    section: results.get(segment.id)?.selectedSection ?? segment.section,
  }))
  for (const { kind, warning } of detectFittings(project.nodes, sized, project.settings.microAngleDeg)) {
    add({ ...piece(`fitting-${kind}`, 'fitting', FITTING_NAMES[kind]), note: warning })
  }

  for (const { id, name } of project.inlineComponents) {
    lines.set(`component-${id}`, piece(`component-${id}`, 'component', name))
  }

  for (const node of project.nodes) {
    if (!isTerminal(node) || !node.hasDiffuser) continue
    const lossK = roundTo(diffuserLossK(node), 3)
    const id = `diffuser-${lossK.toFixed(3)}`
    add(
      lossK > 0
        ? piece(id, 'component', `Диффузор, ζ=${lossK.toFixed(3)}`)
        : {
            ...piece(id, 'component', 'Диффузор, ζ не задан'),
            note: 'Коэффициент сопротивления не задан; потеря принята нулевой.',
          },
    )
  }

  return [...lines.values()].map(line => ({ ...line, quantity: roundTo(line.quantity, 2) }))
}

function piece(id: string, group: BomItem['group'], name: string): BomItem {
  return { id, group, name, quantity: 1, unit: 'pcs' }
}
