import { counted, formatUpTo } from '@marlox/ui'
import type { SectionCalculation } from '../calculation/use-section-calculation.ts'
import styles from './prose-dialog.module.css'
import { Chapter } from './prose-dialog.tsx'

const CELL_SIZES = [
  [
    'По ширине возле осей труб, в полосе до радиуса трубы + 2 мм',
    'До 0,25 мм; для тонкой стенки — ещё мельче: толщина стенки / 8',
  ],
  ['По глубине в пределах диаметра трубы', 'То же мелкое разбиение'],
  ['Между полосами у труб и в стяжке выше труб', 'До 2 мм'],
  ['Покрытие и клей или подложка', 'До 2 мм в каждом слое'],
  ['Утеплитель', 'До 4 мм по глубине'],
  ['Перекрытие', 'До 8 мм по глубине'],
]

export function GridChapter(calculation: SectionCalculation) {
  return (
    <Chapter id="method-grid" title="2. Насколько подробно разбит разрез">
      <p>
        Используется метод конечных объёмов: разрез делится на прямоугольные ячейки, и каждая обменивается
        теплом с соседними. Возле трубы сетка мельче, чтобы передать полимерную стенку и её круглую внутреннюю
        границу.
      </p>
      <table className="ui-table">
        <caption>Максимальный размер ячейки при обычном расчёте</caption>
        <thead>
          <tr>
            <th scope="col">Участок</th>
            <th scope="col">Разбиение</th>
          </tr>
        </thead>
        <tbody>
          {CELL_SIZES.map(([zone, size]) => (
            <tr key={zone}>
              <th scope="row">{zone}</th>
              <td>{size}</td>
            </tr>
          ))}
        </tbody>
      </table>
      <p>
        В каждой зоне помещается целое число ячеек: они немного уменьшаются, чтобы их границы совпали с
        границами слоёв. Поэтому число ячеек зависит от шага, трубы и толщин слоёв. Сетка ограничена
        250&nbsp;000 ячеек.
      </p>
      <p>
        Пример без покрытия и перекрытия: труба 16&nbsp;×&nbsp;2&nbsp;мм, шаг 150&nbsp;мм, стяжка 70&nbsp;мм,
        утеплитель 50&nbsp;мм. По ширине получается 40&nbsp;+&nbsp;65&nbsp;+&nbsp;40&nbsp;=&nbsp;145 столбцов.
        По глубине — 13 рядов утеплителя, 64 ряда в зоне трубы и 27 выше неё, всего 104 ряда. Итого{' '}
        <b>15&nbsp;080 ячеек</b>, включая ячейки внутри труб, температура которых задана.
      </p>
      <div role="status" aria-label="Сетка текущего расчёта" className={styles.live}>
        <h4>Текущий расчёт</h4>
        <p>
          <LiveGrid {...calculation} />
        </p>
      </div>
    </Chapter>
  )
}

function LiveGrid({ result, busy, issue }: SectionCalculation) {
  if (busy) return 'Выполняется расчёт; размер завершённой сетки появится после получения результата.'
  if (issue) return `Сетка завершённого текущего расчёта недоступна: ${issue}`
  if (!result) return 'Размер текущей сетки появится после успешного расчёта.'
  const { profile, cells, exchangeIterations } = result
  // The profile has a point over every column and one over either pipe axis.
  const columns = profile.length - 2
  const count = (value: number) => formatUpTo(value, 3)
  return (
    <>
      <b>{`${count(columns)} × ${count(cells / columns)} = ${counted(cells, 'ячейка', 'ячейки', 'ячеек')}.`}</b>
      {` Для каждого поверхностного профиля получено ${counted(profile.length, 'точка', 'точки', 'точек')}: ${counted(columns, 'значение', 'значения', 'значений')} над столбцами сетки и 2 значения над осями труб. Согласование теплообмена: ${counted(exchangeIterations, 'проход', 'прохода', 'проходов')}.`}
    </>
  )
}
