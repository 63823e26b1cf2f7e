/*
 * Writes the texts of the help dialog for one layer. `buildUpExplanation` hands the section to the
 * writer for that layer, which joins fixed prose with a worked formula for the current choice. The
 * formulas share `resistanceFormula`, and the covering's total comes from the function that also
 * fills the comparison table, so text and table agree. A layer that the floor lacks gets a
 * sentence about its absence instead of a formula.
 */
import { formatUpTo } from '@marlox/ui'
import {
  COVERINGS,
  coveringDescription,
  type FloorSection,
  GROUND_RESISTANCE,
  type InsulationKind,
  insulationDescription,
  insulationMaterial,
  insulationUnderSlab,
  layerResistance,
  screedDescription,
  screedMaterial,
  slabDescription,
  slabLayer,
} from '@marlox/underfloor-core'
import type { BuildUpLayer } from '../build-up-layer.ts'
import { coveringResistance } from './comparison.ts'

interface Explanation {
  /** What the layer does in the model. */
  description: string
  /** The current choice, worked out. */
  values: string
  detail: string
  /** The norm that it rests on. */
  source?: string
}

/**
 * Up to four decimals, because thin layers have small resistances: tile of 11 mm with its glue has
 * only 0.0146.
 */
export function helpNumber(value: number | undefined): string {
  return formatUpTo(value, 4)
}

function resistanceFormula(thicknessMm: number, conductivity: number): string {
  // Calculated from the unrounded conductivity and rounded last, so working it out again from the
  // printed λ may differ in the final digit. 50 mm at 0.034 gives 0.05 / 0.034 ≈ 1.4706.
  const resistance = helpNumber(layerResistance(thicknessMm, conductivity))
  return `R = δ / λ = (${helpNumber(thicknessMm)} / 1000) / ${helpNumber(conductivity)} ≈ ${resistance} м²·К/Вт`
}

/**
 * Ends without a full stop, since callers continue the sentence or close it themselves.
 */
function uniformLayerValues(
  material: { shortLabel: string; conductivity: number },
  thicknessMm: number,
): string {
  const { shortLabel, conductivity } = material
  return `${shortLabel}, ${helpNumber(thicknessMm)} мм: λ = ${helpNumber(conductivity)} Вт/(м·К). ${resistanceFormula(thicknessMm, conductivity)}`
}

export function buildUpExplanation(kind: BuildUpLayer, section: FloorSection): Explanation {
  switch (kind) {
    case 'covering':
      return explainCovering(section)
    case 'screed':
      return explainScreed(section)
    case 'insulation': {
      const { insulationDisabled, insulationKind, insulationMm } = section
      // A switched-off layer keeps its kind and thickness in the section, so it has to be turned
      // into undefined here to be described as absent. The kind may be missing as well; the text
      // then speaks of XPS.
      return explainInsulation(
        insulationDisabled ? undefined : { kind: insulationKind, thicknessMm: insulationMm },
      )
    }
    case 'slab':
      return explainSlab(section)
    case 'bottomInsulation':
      // Yields nothing when the floor has no slab, even if an insulation is stored, so the text
      // follows what is in use.
      return explainInsulation(insulationUnderSlab(section))
    // Both airs end here, though in the fields only the lower one has a help button.
    default:
      return explainLowerMedium(section)
  }
}

function explainCovering({ covering }: FloorSection): Explanation {
  // Stands for a bare screed and is replaced as soon as there is a covering.
  let values = 'Покрытие отсутствует: дополнительное сопротивление не добавляется.'
  if (covering) {
    const { conductivity } = COVERINGS[covering.kind]
    values = `λ покрытия = ${helpNumber(conductivity)} Вт/(м·К). Покрытие: ${resistanceFormula(covering.thicknessMm, conductivity)}. Вместе с клеем/подложкой: R = R покрытия + δ подложки / λ подложки ≈ ${helpNumber(coveringResistance(covering))} м²·К/Вт.`
  }
  return {
    description:
      'От покрытия зависит, сколько тепла стяжки доходит до поверхности пола. Плитка проводит тепло лучше деревянных покрытий. Клей или подложка тоже добавляют сопротивление.',
    values,
    detail: coveringDescription(covering),
  }
}

/**
 * The λ figures in the description are plain text and do not follow the material table, so a
 * change of a screed's conductivity has to be made here too.
 */
function explainScreed({ screedKind, screedMm }: FloorSection): Explanation {
  return {
    description:
      'Стяжка распределяет тепло труб по площади пола. В модели λ обычной цементной стяжки равна 1,2, полусухой — 0,46, бетонной заливной — 1,9 Вт/(м·К). Чем ниже λ, тем больше сопротивление и тем заметнее неравномерность температуры. Это справочные образцы: состав, плотность и влажность реальной смеси могут отличаться.',
    values: `${uniformLayerValues(screedMaterial(screedKind), screedMm)} для однородного слоя без труб. В рабочем расчёте трубы учтены отдельно внутри стяжки.`,
    detail: screedDescription(screedKind),
  }
}

/**
 * Serves the insulation above the slab and the one below it; undefined means that the layer is not
 * in use.
 */
function explainInsulation(inUse?: { kind?: InsulationKind; thicknessMm: number }): Explanation {
  return {
    description:
      'Утеплитель уменьшает поток тепла вниз. XPS, каменная вата и пенопласт различаются справочной теплопроводностью: при одной толщине меньшая λ даёт большее сопротивление. Верхний и нижний утеплители выбираются независимо; нижний работает только вместе с перекрытием.',
    values: inUse
      ? `${uniformLayerValues(insulationMaterial(inUse.kind), inUse.thicknessMm)}.`
      : 'R отсутствующего слоя = 0 м²·К/Вт.',
    detail: inUse
      ? insulationDescription(inUse.thicknessMm, inUse.kind)
      : 'Слой отключён и не добавляет сопротивления.',
  }
}

function explainSlab({ slab }: FloorSection): Explanation {
  // Called without a slab too, but its result is then not printed. For a hollow-core slab of 220
  // mm, λ is the equivalent 1.1076, which gives 0.22 / 1.1076 ≈ 0.1986.
  const { thicknessMm, conductivity } = slabLayer(slab)
  return {
    description:
      'Монолитная плита передаёт тепло через сплошной бетон. В пустотной плите сопротивление повышают замкнутые воздушные полости. В деревянном утеплённом перекрытии учтены настилы, балки и минеральная вата. В разрезе две последние конструкции заменяются однородным слоем с эквивалентной теплопроводностью.',
    values: slab
      ? `${helpNumber(thicknessMm)} мм: λ экв. = ${helpNumber(conductivity)} Вт/(м·К). ${resistanceFormula(thicknessMm, conductivity)}.`
      : 'Перекрытие отсутствует: слой не участвует в расчёте.',
    detail: slabDescription(slab),
  }
}

/**
 * A missing boundary is treated as air. For ground, the value line prints the shared constant,
 * while the detail repeats 2.1 as text, so the two must be kept equal.
 */
function explainLowerMedium({ lowerBoundary, airBelowC }: FloorSection): Explanation {
  return {
    description:
      'Воздух: температура снизу задаётся независимо от температуры помещения. При выборе нового населённого пункта поле один раз заполняется температурой его холодной пятидневки, после чего его можно изменить вручную. Грунт: температура поступает из климатического модуля.',
    values:
      lowerBoundary === 'ground'
        ? `R грунта = ${helpNumber(GROUND_RESISTANCE)} м²·К/Вт — первая зона по СП.`
        : `Воздух снизу = ${helpNumber(airBelowC)} °C.`,
    detail:
      'Для грунта принято базовое сопротивление первой зоны пола по грунту, R = 2,1 м²·К/Вт, по СП 50.13330.2024, приложение Г, таблица Г.3. Угловая зона отдельно не рассматривается: её определяют по реальной геометрии здания. Полный зональный расчёт всего пола не выполняется, краевые мостики холода не учитываются.',
    source: 'СП 50.13330.2024, приложение Г',
  }
}
