/*
 * Draws the earthing table, with a search over the points in its heading. The number inputs write
 * into the block under the keys of `earthingPoints`, while the search words live only in this
 * closure: a redraw uses them to hide rows, and they are not stored in the document.
 */
import { html } from 'lit-html'
import { comparable } from '#lib/text/comparable.ts'
import type { OpenProtocol } from '../../open-protocol.ts'
import { showStart } from '../../scrolling.ts'
import { table } from '../table.ts'
import { describedBy } from './described.ts'
import { earthingPoints } from './earthing-points.ts'
import { Inputs } from './inputs.ts'
import { type Column, measurementTable } from './measurement-table.ts'
import { storedNumber } from './readings.ts'

interface Point {
  /** How many contacts were checked. */
  c: number
  /** Their resistance; 0 is "not measured". */
  z: number
  /** 1 once a value was typed by hand. */
  ch: number
}

declare module '../../document/document.ts' {
  interface TestDocument {
    /** The continuity of the earthing, by point. */
    grounding?: Record<string, Point>
  }
}

const emptyPoint = (): Point => ({ c: 0, z: 0, ch: 0 })

const fields = [
  { dt: 'c', heading: 'Количество проверенных контактов', label: 'Контактов' },
  { dt: 'z', heading: 'Измеренное переходное сопротивление контактов (Ом)', label: 'Сопротивление, Ом' },
] as const

/** The continuity of the earthing. */
export default (protocol: OpenProtocol) => {
  const inputs = new Inputs(protocol, 'grounding')
  let words: string[] = []

  // The words must be set before the redraw, because `row` reads them there to decide what to
  // hide.
  function search({ target }: { target: HTMLInputElement }): void {
    words = comparable(target.value).split(' ')
    protocol.redraw()
    showStart(target.closest('table')!)
  }

  // Built inside the function because the heading's input needs `search`. That heading is a
  // template and no text, so the name cells get an empty `data-label`.
  const columns: Column[] = [
    { heading: '№ п/п', kind: 'number' },
    {
      heading: html`Наименование заземленного электрооборудования лифта
        <input type="search" class="form-control" placeholder="Поиск требований" aria-label="Поиск требований" @input=${search} />`,
      kind: 'name',
    },
    ...fields,
  ]

  function row(block: Record<string, Point>, [did, name]: [string, string], place: number) {
    const cells = fields.map((field) =>
      inputs.number({
        ...field,
        did,
        label: `${name}: ${field.label}`,
        value: storedNumber(block[did]?.[field.dt]) || undefined,
        // Undefined from an emptied input becomes 0, which is drawn as empty again. The spreads
        // complete a missing row and keep the other field: typing a resistance leaves the count
        // alone.
        store(value = 0) {
          block[did] = { ...emptyPoint(), ...block[did], [field.dt]: value, ch: 1 }
        },
      }),
    )
    // A row shows only if its name contains every word, in whatever order. Hidden rows still count
    // in `place`, so a search doesn't renumber the points.
    return {
      did,
      cells: [place + 1, name, ...cells],
      hidden: !words.every((word) => comparable(name).includes(word)),
    }
  }

  return table(protocol, {
    key: 'grounding',
    fresh: () => Object.fromEntries(Object.keys(earthingPoints).map((key) => [key, emptyPoint()])),
    rowName: (row) => earthingPoints[Number(row)],
    copied: (own, source) => describedBy(own, source, ['c'], emptyPoint),
    view: (block) =>
      measurementTable({
        name: 'grounding',
        columns,
        rows: Object.entries(earthingPoints).map((point, place) => row(block, point, place)),
        empty: 'Ничего не найдено',
      }),
  })
}
