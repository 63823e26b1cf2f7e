/*
 * Holds the shared markup for figures in the result tabs and the summary: a tile with one large
 * value, a list of labelled lines and a table with two numeric columns. The callers pass finished
 * text, so rounding and most units are decided there and not here. `Tile` and `FigureLines` both
 * use `dt` and `dd`, but only the latter brings its own `dl`.
 */
import type { ReactNode } from 'react'
import styles from './results.module.css'

interface TileProps {
  label: string
  value: string
  unit: string
  /** The line under the figure. */
  children?: ReactNode
}

/** A member of a `ui-tiles` list. */
export function Tile({ label, value, unit, children }: TileProps) {
  // The caller must supply the `dl` around it. Without children the second `dd` is not rendered.
  return (
    <div>
      <dt>{label}</dt>
      <dd>
        <b>{value}</b> <small>{unit}</small>
      </dd>
      {children && <dd className="ui-note">{children}</dd>}
    </div>
  )
}

/**
 * The label is also the React key, so two lines of one list must not share a label.
 */
export function FigureLines({ lines }: { lines: [label: string, figure: string][] }) {
  return (
    <dl className={styles.lines}>
      {lines.map(([label, figure]) => (
        <div key={label}>
          <dt>{label}</dt>
          <dd>{figure}</dd>
        </div>
      ))}
    </dl>
  )
}

interface LayerTableProps {
  head: [name: string, first: string, second: string]
  /**
   * `marked` gives the row the risk style; left out, it counts as false.
   */
  rows: { id: string; name: ReactNode; figures: [string, string]; marked?: boolean }[]
}

/** Two figures for each layer. */
export function LayerTable({ head, rows }: LayerTableProps) {
  return (
    <table className="ui-table">
      <thead>
        <tr>
          <th>{head[0]}</th>
          <th className="is-number">{head[1]}</th>
          <th className="is-number">{head[2]}</th>
        </tr>
      </thead>
      <tbody>
        {rows.map(({ id, name, figures, marked }) => (
          <tr key={id} className={marked ? 'is-risk' : undefined}>
            <th scope="row">{name}</th>
            <td className="is-number">{figures[0]}</td>
            <td className="is-number">{figures[1]}</td>
          </tr>
        ))}
      </tbody>
    </table>
  )
}
