// What the model takes each layer to be, in words for the user.
import { russianNumber } from '../numbers.ts'
import {
  COVERINGS,
  type FloorCovering,
  type InsulationKind,
  insulationMaterial,
  layerResistance,
  type ScreedKind,
  type SlabKind,
  screedMaterial,
} from './materials.ts'
import { type FloorSlab, slabResistance } from './slab.ts'

/**
 * Keyed by `SlabKind`, so a new kind does not compile until it has a text. The figures are written
 * out by hand: a change of the slab model's constants does not reach them.
 */
const SLAB_MODELS: Record<SlabKind, string> = {
  monolithic: 'Железобетон λ = 2,04 Вт/(м·К), СП 50.13330.2024, условия Б. R = толщина / λ.',
  timber:
    'Типовая модель: деревянные настилы по 20 мм сверху и снизу, балки 50 мм с шагом 600 мм, между ними минвата. λ дерева = 0,18 (СП 50, Б), минваты = 0,044 Вт/(м·К) (РОКЛАЙТ, Б). Настилы последовательно, сердцевина с параллельной передачей через балки и минвату.',
  hollowCore:
    'Типовой ПК: 220 мм, круглые пустоты Ø159 мм с шагом 185 мм (ЖБК-1, 2018). R оценено по параллельным вертикальным полосам и замкнутым воздушным прослойкам СП 50, таблица Г.1, поток вниз, положительная температура. При другой толщине геометрия масштабируется: это условный разрез, а не реальное изделие.',
}

/**
 * Joins the finish, what lies under it and a general note; the thickness shown is that of the
 * finish alone.
 */
export function coveringDescription(covering?: FloorCovering): string {
  if (!covering) return 'Без напольного покрытия'
  const { label, conductivity, support, supportMm, supportConductivity } = COVERINGS[covering.kind]
  const finish = `${label} ${russianNumber(covering.thicknessMm)} мм; λ = ${russianNumber(conductivity, 4)} Вт/(м·К)`
  // A support of zero thickness is no layer of its own, so its text stands without a conductivity.
  const under = supportMm === 0 ? support : `${support}; λ = ${russianNumber(supportConductivity)} Вт/(м·К)`
  return `${finish}. ${under}. Толщина относится только к покрытию; клей или подложка добавляются автоматически. Справочные свойства, без выбора конкретного изделия.`
}

/**
 * An absent kind is passed on as it is, so `screedMaterial` decides which material the text
 * describes.
 */
export function screedDescription(kind?: ScreedKind): string {
  const { label, basis } = screedMaterial(kind)
  return `${label} стяжка. ${basis}. Толщина задаётся целиком, вместе с трубой. Состав, плотность и влажность реальной смеси могут дать другую λ.`
}

/**
 * Takes the bare thickness and kind, not the whole section, so the text is the same whether or not
 * the insulation is disabled.
 */
export function insulationDescription(thicknessMm: number, kind?: InsulationKind): string {
  const { basis, conductivity } = insulationMaterial(kind)
  // The thickness goes in as millimetres. By the formula in the text, 50 mm at 0.04 W/(m·K) make
  // 1.25 m²·K/W.
  const resistance = russianNumber(layerResistance(thicknessMm, conductivity))
  return `${basis}. R слоя = толщина / λ = ${resistance} м²·К/Вт, без поверхностной теплоотдачи. Смена материала сохраняет толщину. Это справочные материалы с указанными условиями определения λ, а не паспорт любого утеплителя данного вида.`
}

/**
 * The opening sentences depend on the kind alone, while the resistance is worked out for this
 * slab's own thickness. The kind must be a key of `SLAB_MODELS`, or the text would begin with
 * "undefined".
 */
export function slabDescription(slab?: FloorSlab): string {
  // A floor without a slab is a valid input, so it gets an explanation and no resistance.
  if (!slab) return 'Перекрытие не добавлено к разрезу. Старые проекты сохраняют прежнюю конструкцию.'
  return `${SLAB_MODELS[slab.kind]} R слоя = ${russianNumber(slabResistance(slab))} м²·К/Вт, без поверхностной теплоотдачи. В разрезе используется однородный слой с эквивалентной λ; боковые мостики холода и стыки не моделируются.`
}
