import { assessments } from '#app/laboratory/public.ts'
import * as column from '#lib/grid/columns.ts'
import { type GridScreen, gridScreen, type List, type ListButton } from '#lib/grid/screen.ts'
import type { FieldValue } from '#lib/server/fields.ts'
import { type Line, lineHeight, lineSum, sentItems, sentPrices, shownSum } from '../rules.ts'

/** The table of lines in the dialog of an act or an invoice. */
export interface LinesTable {
  list: List<Line>
  /** What a save sends as `list`. Only a table that the user has emptied empties the document. */
  sent(): Promise<FieldValue>
}

type Own = Omit<GridScreen<Line>, 'id' | 'rows' | 'buttons'> & { buttons?: ListButton<Line>[] }

function linesTable(
  own: Own,
  load: () => Promise<Line[]>,
  asSent: (lines: Line[]) => FieldValue,
): LinesTable {
  let hasRows = false
  let startedEmpty = false
  const list: List<Line> = gridScreen<Line>({
    ...own,
    id: 'TTabActItemsList',
    select: 'many',
    async rows() {
      const lines = await load()
      hasRows = true
      startedEmpty = !lines.length
      list.drawTools()
      return lines
    },
    // A line added before the rows arrive would be replaced by them.
    buttons: () => own.buttons?.map((button) => ({ ...button, disabled: !hasRows })) ?? [],
    menu(row, _visit, { selected, select, deselect, remove }) {
      if (row && !selected().includes(row)) {
        deselect()
        select([row.id])
      }
      return [
        'selectAll',
        'separator',
        {
          name: 'Удалить выделенные',
          icon: 'fas fa-trash',
          disabled: !selected().length,
          action: () => remove(selected().map(({ id }) => id)),
        },
      ]
    },
  })
  return {
    list,
    async sent() {
      list.finishEdit()
      const lines = list.rows()
      const isEmptied = hasRows && !startedEmpty && list.isShown()
      // An empty list would not be sent at all, and the server would keep the lines: an empty text says "none".
      if (!lines.length) return isEmptied ? '' : undefined
      return asSent(lines)
    },
  }
}

const amount = (field: string, heading: string) =>
  column.quantity<Line>(field, heading, {
    width: 110,
    edit: column.typed('number', { step: 0.01 }),
  })

export const protocolsTable = (protocols: Line[]) =>
  linesTable(
    {
      stateName: 'ActProtocols',
      height: 500,
      columns: [
        column.position(),
        column.id(),
        column.group('Протокол', [
          column.text('prnum', '№', { width: 120 }),
          column.date('pdate', 'От', { whenOpen: true }),
          column.date('tdate', 'Дата испытаний', { whenOpen: true, width: 130 }),
          column.coded('ptp', 'Тип оценки', assessments, { whenOpen: true, width: 130 }),
        ]),
        column.text('address', 'Адрес', { width: 220, grows: true }),
        column.text('front', 'Подъезд', { width: 90 }),
        column.text('idnum', 'Инд.№', { width: 120 }),
        amount('price', 'Цена'),
      ],
      // A reload brings back the protocols that were taken out, but keeps the typed prices.
      edited({ id, price }) {
        for (const protocol of protocols) if (protocol.id === id) protocol.price = price
      },
    },
    async () => protocols,
    sentPrices,
  )

export const newItem = { item: 'Наименование', count: 0, q: '', price: 0, sum: 0 }

export function itemsTable(load: () => Promise<Omit<Line, 'id'>[]>): LinesTable {
  // An item's id is its place in the document; added ones go on top.
  let topPlace = 0
  return linesTable(
    {
      stateName: 'DocumentItems',
      // A reload would undo what has been typed.
      without: ['reload'],
      height: 430,
      rowHeight: lineHeight,
      columns: [
        column.position(),
        column.text('item', 'Наименование', {
          width: 220,
          grows: true,
          className: 'line-item',
          tip: ({ item }) => item,
          edit: column.typed('text'),
        }),
        column.quantity('count', 'Кол-во', { width: 90, edit: column.typed('number', { step: 1 }) }),
        column.text('q', 'Ед.', { width: 80, edit: column.typed('text') }),
        amount('price', 'Цена'),
        { ...amount('sum', 'Итого'), text: ({ sum }) => shownSum(sum) },
      ],
      edited(line, field, list) {
        if (field === 'count' || field === 'price') list.patch(line.id, { sum: lineSum(line) })
      },
      buttons: [
        {
          name: 'Добавить позицию',
          icon: 'fas fa-plus',
          look: 'primary',
          action(list) {
            // A filter would hide the new line, and it would be saved unseen.
            list.showAll()
            list.take([{ ...newItem, id: --topPlace }])
          },
        },
      ],
    },
    async () => (await load()).map((item, index) => ({ ...item, id: index + 1 })),
    sentItems,
  )
}
