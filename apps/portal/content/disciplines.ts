/*
 * Holds the building disciplines of the site and answers, for an id, which record, addresses, work
 * page and colours belong to it. The records are constants made once when the module loads, with
 * `stageSet` turning three sentences into the texts of three stages. The id joins everything: it
 * is the look-up key, the path segment and the entry in both order lists. Those lists are written
 * by hand beside the records, so a new discipline has to be entered there too. An unknown id gives
 * an ordinary result and throws nothing.
 */
import type { CSSProperties } from 'react'

/** One example file of a stage. */
export interface StageMaterial {
  id: string
  title: string
  src: string
  /** 'pdf' for a document; anything else is shown as an image. */
  kind: string
  caption?: string
}

/**
 * What one discipline says about one stage. The number and title of the stage are common to the
 * disciplines and stand in `STAGES`.
 */
interface DisciplineStage {
  description: string
  /**
   * May be empty, and is for each discipline made by `stageSet`, so a reader of it must cope with
   * a stage without examples.
   */
  materials: StageMaterial[]
}

/**
 * Used as the key of each discipline's stages. A stage added here makes the type check ask for it
 * in `stageSet`, but not in `STAGES`, which is a plain list.
 */
export type StageId = 'input' | 'process' | 'output'

/**
 * One discipline with its Russian texts and its colours. The fields are required, so a record with
 * a missing text or colour does not compile.
 */
export interface Discipline {
  /**
   * Compared exactly and put into addresses as it is, so it has to be lower-case, unique and fit
   * for a path. Changing it changes `/vent` and `/vent/work` and breaks the tables that use it as
   * a key.
   */
  id: string
  /** Module name after the product word. */
  name: string
  label: string
  /**
   * For narrow places. It equals `label` where that is short already, and differs for water
   * ("Вода" for "Водоснабжение") and drain.
   */
  shortLabel: string
  headline: string
  description: string
  /**
   * Reaches the styles as `--qvr-accent`, by way of `accentStyle`.
   */
  color: string
  /**
   * A pale tint of the accent, which reaches the styles as `--qvr-soft`.
   */
  softColor: string
  /** Light accent for dark surfaces. */
  displayColor: string
  /** A discipline in preview has an editor open for trial. */
  status: 'development' | 'preview'
  /**
   * A record over the ids, so each of the three stages is present and can be read without a check.
   */
  stages: Record<StageId, DisciplineStage>
}

/**
 * A stage as it is presented, the same for each discipline; its `id` leads to the discipline's own
 * text in `stages`.
 */
export interface Stage {
  id: StageId
  /**
   * A string, because as a number '01' would lose its leading zero.
   */
  number: string
  title: string
  subtitle: string
}

/** The stages that every discipline's project goes through. */
export const STAGES: readonly Stage[] = [
  { id: 'input', number: '01', title: 'Исходные данные', subtitle: 'С чего начинается проект' },
  { id: 'process', number: '02', title: 'Работа в программе', subtitle: 'Как рождается решение' },
  { id: 'output', number: '03', title: 'Рабочая документация', subtitle: 'Что вы получаете' },
]

/**
 * The order matters: it has to match `DISCIPLINE_NUMBER_ORDER`, which a test compares with it
 * entry by entry. A new record also needs its id in the orbit order and in the texts and badges
 * kept by id. `stageSet` can be called here although it stands further down, because function
 * declarations are hoisted; as a `const` it would throw while the module loads.
 */
export const DISCIPLINES: readonly Discipline[] = [
  {
    id: 'vent',
    name: 'Vent',
    label: 'Вентиляция',
    shortLabel: 'Вентиляция',
    headline: 'От плана здания — к проекту вентиляции.',
    description:
      'Marlox Vent развивается как среда для построения вентиляционных сетей, расчётов и выпуска документации. Профильный модуль в разработке.',
    color: '#087ca8',
    softColor: '#e5f5fc',
    displayColor: '#65caff',
    status: 'development',
    stages: stageSet(
      'Планы этажей, назначение помещений и требования к воздухообмену.',
      'Модель здания, размещение оборудования и трассы воздуховодов.',
      'Планы систем, расчётный отчёт и состав проектного комплекта.',
    ),
  },
  {
    id: 'electro',
    name: 'Electro',
    label: 'Электрика',
    shortLabel: 'Электрика',
    headline: 'От электрических нагрузок — к системе здания.',
    description:
      'Направление Marlox для проектирования электрики: от исходных нагрузок и размещения потребителей до схем и документации. Профильный модуль в разработке.',
    color: '#966000',
    softColor: '#fff4d9',
    displayColor: '#f3bd52',
    status: 'development',
    stages: stageSet(
      'Планы помещений, потребители и исходные электрические нагрузки.',
      'Размещение электрооборудования, группы и кабельные трассы.',
      'Планы электрики, схемы и результаты расчётов.',
    ),
  },
  {
    id: 'water',
    name: 'Water',
    label: 'Водоснабжение',
    shortLabel: 'Вода',
    headline: 'От точек водоразбора — к системе водоснабжения.',
    description:
      'Marlox Water объединит проектирование водоснабжения с общей моделью здания: размещение приборов, трубопроводы, расчёты и документацию. Модуль в разработке.',
    color: '#2855c5',
    softColor: '#edf2ff',
    displayColor: '#7d9eff',
    status: 'development',
    stages: stageSet(
      'Планы здания, точки подключения и параметры водоснабжения.',
      'Приборы, разводка трубопроводов и взаимосвязь с моделью здания.',
      'Планы водоснабжения, схемы и расчётный отчёт.',
    ),
  },
  {
    id: 'drain',
    name: 'Drain',
    label: 'Канализация и дренаж',
    shortLabel: 'Канализация',
    headline: 'От отметок и выпусков — к системе водоотведения.',
    description:
      'Направление Marlox для канализации и дренажа с учётом геометрии здания, уклонов и условий подключения. Профильные инструменты в разработке.',
    color: '#08796f',
    softColor: '#e3f5f0',
    displayColor: '#62d3bd',
    status: 'development',
    stages: stageSet(
      'Планы, высотные отметки, санитарные приборы и условия выпуска.',
      'Сети водоотведения, стояки, выпуски и уклоны трубопроводов.',
      'Планы, схемы систем и пояснения к проектным решениям.',
    ),
  },
  {
    id: 'heat',
    name: 'Heat',
    label: 'Отопление',
    shortLabel: 'Отопление',
    headline: 'От теплопотерь — к системе отопления.',
    description:
      'Marlox Heat свяжет тепловые характеристики здания с проектированием отопления. Расчёт ограждений уже доступен в самостоятельном теплотехническом калькуляторе; профильная САПР разрабатывается.',
    color: '#a05738',
    softColor: '#fbede5',
    displayColor: '#ddaa8e',
    status: 'development',
    stages: stageSet(
      'Геометрия помещений, составы ограждений и тепловые нагрузки.',
      'Отопительные приборы, трубопроводы и параметры системы.',
      'Планы отопления, схемы и расчётный отчёт.',
    ),
  },
  {
    id: 'roof',
    name: 'Roof',
    label: 'Крыши',
    shortLabel: 'Крыши',
    headline: 'От контура здания — к конструкции крыши.',
    description:
      'Marlox Roof предназначен для развития конструктивной модели крыши, её расчётов и оформления проектных решений. Модуль в разработке.',
    color: '#805b36',
    softColor: '#f6efe4',
    displayColor: '#cfa978',
    status: 'development',
    stages: stageSet(
      'Контуры и опоры, отметки, форма крыши и исходные нагрузки.',
      'Геометрия крыши, конструктивные элементы и их взаимосвязи.',
      'Планы конструкций, разрезы и результаты расчётов.',
    ),
  },
  {
    id: 'foundation',
    name: 'Foundation',
    label: 'Фундаменты',
    shortLabel: 'Фундаменты',
    headline: 'От грунтов и нагрузок — к основанию здания.',
    description:
      'Marlox Foundation объединит исходные данные об основании, нагрузки и конструктивные решения фундаментов в общей модели. Модуль в разработке.',
    color: '#795d4d',
    softColor: '#f2ece7',
    displayColor: '#c1a38e',
    status: 'development',
    stages: stageSet(
      'Инженерно-геологические данные, план здания и нагрузки.',
      'Расположение фундаментов, геометрия и конструктивные решения.',
      'Планы фундаментов, разрезы и расчётное обоснование.',
    ),
  },
  {
    id: 'slab',
    name: 'Slab',
    label: 'Перекрытия',
    shortLabel: 'Перекрытия',
    headline: 'От пролётов и опор — к конструкции перекрытия.',
    description:
      'Marlox Slab — развиваемое направление для проектирования перекрытий с учётом опирания, проёмов и нагрузок. Профильный модуль в разработке.',
    color: '#5b6471',
    softColor: '#edf0f4',
    displayColor: '#b3becc',
    status: 'development',
    stages: stageSet(
      'Планы этажей, опоры, пролёты, проёмы и нагрузки.',
      'Геометрия перекрытия и связанные конструктивные элементы.',
      'Планы перекрытий, разрезы и результаты расчётов.',
    ),
  },
  {
    id: 'walls',
    name: 'Стены',
    label: 'Стены',
    shortLabel: 'Стены',
    headline: 'От контура здания — к конструкции стен.',
    description:
      'Стены — новое направление Marlox для проектирования стен в общей модели здания. Профильный модуль в разработке.',
    color: '#936046',
    softColor: '#f8efe8',
    displayColor: '#e0b291',
    status: 'development',
    stages: stageSet(
      'Планы здания, высотные отметки и исходные параметры стен.',
      'Геометрия стен и её связь с общей моделью здания.',
      'Материалы проектного решения по стенам.',
    ),
  },
  {
    id: 'visualization',
    name: 'Визуализация',
    label: 'Визуализация',
    shortLabel: 'Визуализация',
    headline: 'От идеи — к наглядной модели.',
    description:
      'Визуализация Marlox помогает представить проект и связать замысел с дальнейшим проектированием. Профильный модуль в разработке.',
    color: '#7956ac',
    softColor: '#f0eafa',
    displayColor: '#c4a4f2',
    status: 'development',
    stages: stageSet(
      'Эскизы, требования к проекту и исходные параметры.',
      'Визуальное представление и пространственная модель проекта.',
      'Виды модели и визуальные материалы проекта.',
    ),
  },
]

/** Gives a discipline its number: vent is 01, visualization 10. */
export const DISCIPLINE_NUMBER_ORDER: readonly string[] = [
  'vent',
  'electro',
  'water',
  'drain',
  'heat',
  'roof',
  'foundation',
  'slab',
  'walls',
  'visualization',
]

/** Clockwise on the home page, the first at the top. */
export const DISCIPLINE_ORBIT_ORDER: readonly string[] = [
  'visualization',
  'foundation',
  'walls',
  'slab',
  'roof',
  'drain',
  'heat',
  'water',
  'electro',
  'vent',
]

/**
 * Takes the texts in the order of the work, input, process, output. All three are strings, so the
 * compiler does not notice two that are swapped.
 */
function stageSet(input: string, process: string, output: string): Record<StageId, DisciplineStage> {
  // Each stage gets a new array of its own, so material added to one stage would not turn up in
  // another.
  return {
    input: { description: input, materials: [] },
    process: { description: process, materials: [] },
    output: { description: output, materials: [] },
  }
}

/**
 * Matches the whole id with regard to case: 'vent' is found, while 'Vent', 'ventilation' and ''
 * give undefined. Callers have to handle that, as ids may come straight from an address.
 */
export function disciplineById(id: string): Discipline | undefined {
  return DISCIPLINES.find(discipline => discipline.id === id)
}

/**
 * Does not check the id: an unknown one still gives a path. The language is not part of it and has
 * to be added by whoever draws the link.
 */
export function disciplinePath(id: string): string {
  return `/${id}`
}

/**
 * The address whose id `resolveWorkPage` interprets, `/heat/work` for 'heat'.
 */
export function workPath(id: string): string {
  return `/${id}/work`
}

/** What a discipline's work address leads to. */
type WorkPage = { kind: 'editor' | 'development'; discipline: Discipline } | { kind: 'not-found' }

/**
 * Settles the unknown id first, so that both other kinds carry their discipline. Once a caller has
 * ruled out 'not-found', the type lets it use `discipline` without another check.
 */
export function resolveWorkPage(id: string): WorkPage {
  const discipline = disciplineById(id)
  if (!discipline) return { kind: 'not-found' }
  // The id decides, not `status`: 'vent' gives the editor, and a known discipline such as 'heat'
  // gives the development page.
  return { kind: id === 'vent' ? 'editor' : 'development', discipline }
}

/** Gives an element, and all that it holds, the discipline's accent. */
export function accentStyle(discipline: Discipline): CSSProperties {
  // Custom properties are inherited, so one element at the top colours what it holds, and a nested
  // element with its own accent overrides it. The cast is needed because `CSSProperties` knows no
  // names that begin with `--`.
  return {
    '--qvr-accent': discipline.color,
    '--qvr-soft': discipline.softColor,
    '--qvr-display': discipline.displayColor,
  } as CSSProperties
}
