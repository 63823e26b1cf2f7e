import { boardCopies, type CuttingBoard, expandPartCopies, physicalBoard } from '@marlox/cutting-core'
import { type CSSProperties, memo, useLayoutEffect, useMemo, useRef, useState } from 'react'
import type { ReportOptions } from '../../report/report-options.ts'
import { BoardDiagram } from '../diagram/board-diagram.tsx'
import type { MarkTextLayout } from '../diagram/mark-text.ts'
import {
  BAR_HEIGHT,
  boardMarkLabels,
  boardTextLayout,
  DEFAULT_DIAGRAM_WIDTH,
  diagramHeight,
  MARK_BAND_HEIGHT,
} from '../diagram/screen-layout.ts'
import type { MaterialSection } from '../material-groups.ts'
import styles from './board-list.module.css'
import { firstEndingAfter, type RowRun } from './run-index.ts'
import { VirtualBoardList } from './virtual-board-list.tsx'

const MULTIPLIER_WIDTH = 46
const MULTIPLIER_DIGITS = 4
const DIGIT_WIDTH = 8
const MIN_DIAGRAM_WIDTH = 100
const ROW_SPACING = 8

/** One pattern with its multiplier, or the `count` physical copies of one board. */
interface ListItem extends RowRun {
  board: CuttingBoard
  multiplier?: number
  layout?: MarkTextLayout
  /** The rows of the list up to this item's last. */
  end: number
}

/** The column grows for a count of many digits, which would lose its first ones. */
function multiplierWidth({ patterns }: MaterialSection): number {
  const digits = patterns.reduce((most, { count }) => Math.max(most, String(count).length), MULTIPLIER_DIGITS)
  return MULTIPLIER_WIDTH + (digits - MULTIPLIER_DIGITS) * DIGIT_WIDTH
}

function listItems(
  section: MaterialSection,
  { schemeMode, showMarks, textView }: ReportOptions,
  width: number,
): ListItem[] {
  const entries =
    schemeMode === 'compact'
      ? section.patterns.map(pattern => ({ board: pattern.exemplar, count: 1, multiplier: pattern.count }))
      : section.boards.map(board => ({ board, count: boardCopies(board) }))
  let end = 0
  return entries.map(entry => {
    const layout = textView ? boardTextLayout(entry.board, width, section.maxLengthMm) : undefined
    const labels =
      showMarks && !textView
        ? boardMarkLabels(expandPartCopies(entry.board), width, section.maxLengthMm)
        : undefined
    end += entry.count
    return { ...entry, layout, end, height: diagramHeight(layout, labels) + ROW_SPACING }
  })
}

interface BoardRowProps {
  item: ListItem
  /** Which of the item's physical boards it shows. */
  copy: number
  showMarks: boolean
  width: number
  maxLengthMm: number
}

const BoardRow = memo(function BoardRow({ item, copy, showMarks, width, maxLengthMm }: BoardRowProps) {
  const { board, multiplier, layout } = item
  return (
    <div className={styles.row}>
      {multiplier !== undefined && (
        <span
          className={styles.multiplier}
          style={{
            height: layout?.boardHeight ?? BAR_HEIGHT,
            marginTop: showMarks && !layout ? MARK_BAND_HEIGHT : 0,
          }}
        >
          {multiplier}×
        </span>
      )}
      <BoardDiagram
        board={multiplier === undefined ? physicalBoard(board, copy) : board}
        showMarks={showMarks}
        textView={layout !== undefined}
        textLayout={layout}
        width={width}
        maxLengthMm={maxLengthMm}
      />
    </div>
  )
})

/** The diagrams of one material, on one scale. Another language comes with another section. */
export const PatternList = memo(function PatternList({
  material,
  view,
}: {
  material: MaterialSection
  view: ReportOptions
}) {
  const list = useRef<HTMLDivElement>(null)
  const [width, setWidth] = useState(DEFAULT_DIAGRAM_WIDTH)
  const column = useMemo(() => multiplierWidth(material), [material])
  const items = useMemo(() => listItems(material, view, width), [material, view, width])

  useLayoutEffect(() => {
    const element = list.current!
    const measure = () => {
      // Behind another tab of the page the list has no width, and keeps the one it had.
      if (element.clientWidth > 0) setWidth(Math.max(MIN_DIAGRAM_WIDTH, element.clientWidth - column))
    }
    const observer = new ResizeObserver(measure)
    observer.observe(element)
    measure()
    return () => observer.disconnect()
  }, [column])

  function renderRow(row: number) {
    const item = firstEndingAfter(items, ({ end }) => end, row)
    const copy = row - (item.end - item.count)
    return (
      <BoardRow
        item={item}
        copy={copy}
        showMarks={view.showMarks}
        width={width}
        maxLengthMm={material.maxLengthMm}
      />
    )
  }

  return (
    <div ref={list} style={{ '--multiplier-width': `${column}px` } as CSSProperties}>
      <VirtualBoardList label={material.materialName} runs={items} render={renderRow} />
    </div>
  )
})
