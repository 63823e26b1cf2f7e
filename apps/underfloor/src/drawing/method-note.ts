/*
 * Assembles one paragraph of Russian text about the calculation from fixed sentences and the
 * section's own layers. Entries are joined with spaces in the order of the array, after empty ones
 * are dropped, so each must carry its own punctuation. `SectionView` shows the result as the title
 * of its status line when there is no issue to show instead.
 */
import { formatUpTo } from '@marlox/ui'
import {
  coveringDescription,
  type FloorSection,
  insulationDescription,
  screedDescription,
  screedMaterial,
  slabDescription,
} from '@marlox/underfloor-core'

/** The method in short, and what it takes each layer of this floor to be. */
export function methodNote(section: FloorSection): string {
  const { screedKind, insulationDisabled, insulationMm, insulationKind, insulationBelowSlab } = section
  // The entry about the insulation ends in a semicolon and the screed's thickness completes its
  // sentence, so these two must stay adjacent. The screed's λ is read from its material, but the
  // other figures are plain text: the band height of 32, for one, has to be kept equal to
  // `insulationHeight` by hand.
  return [
    'Стационарная двумерная модель повторяющегося ряда труб.',
    'Температуры подачи и обратки заданы внутри труб; расход и вид теплоносителя в расчёте не участвуют.',
    insulationDisabled ? 'Утеплитель под стяжкой отсутствует;' : 'Трубы лежат на выбранном утеплителе;',
    'толщина стяжки включает диаметр трубы.',
    `λ стяжки ${formatUpTo(screedMaterial(screedKind).conductivity, 3)}, полимера 0,35 Вт/(м·К).`,
    'Выбранное покрытие и его клей или подложка учтены отдельными сплошными слоями.',
    'Конвекция и излучение учтены совместно по ISO 11855-2:2021, раздел 6: отопление полом или охлаждение потолком — 8,92 × |ΔT|^1,1 Вт/м², отопление потолком — 6 × ΔT, охлаждение полом — 7 × ΔT, где ΔT — средняя температура наружной поверхности пола минус температура помещения.',
    'Окружающие поверхности приняты при температуре воздуха.',
    'Мебель, сквозняки, контактные сопротивления и внутренняя теплоотдача теплоносителя не учитываются.',
    'Справочные свойства покрытия не заменяют паспорт изделия.',
    'Коэффициент запаса не применяется; разрез не изменяет мощность пола в таблице.',
    screedDescription(screedKind),
    insulationDisabled ? 'Без утеплителя под стяжкой.' : insulationDescription(insulationMm, insulationKind),
    coveringDescription(section.covering),
    slabDescription(section.slab),
    insulationBelowSlab && insulationDescription(insulationBelowSlab.thicknessMm, insulationBelowSlab.kind),
    'Грунт представлен условным последовательным сопротивлением 2,1 м²·К/Вт перед нижним воздухом с температурой холодной пятидневки; зональный метод для полов по грунту не применяется.',
    'Перекрытие и утеплитель под ним нарисованы с условной высотой 32 единицы независимо от реальной толщины.',
  ]
    .filter(Boolean)
    .join(' ')
}
