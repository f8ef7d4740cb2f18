import type { ColDef, ICellRendererParams, ValueFormatterParams } from 'ag-grid-community'
import { html } from 'lit-html'
import type { Content } from '../dialog/question.ts'
import type { Row } from '../server/request.ts'
import { fromDB } from '../text/dates.ts'
import { icon } from '../text/icon.ts'
import { ownMarkup } from '../text/sanitised.ts'
import { choiceFilter } from './columns/choice-filter.ts'
import type { FilterChoice } from './columns/column.ts'
import { drawn } from './columns/drawn.ts'

/** What codes mean: an icon and a label for each code. */
export type CodeMap = Record<string, { ico: string; name: string }>

/** The grid's context for an `ico` column: icon classes and labels, and where the icon leads. */
export interface IconContext {
  ico: CodeMap
  /** An address in which `___field___` stands for a field of the row. */
  href?: string
}

type Cell = Pick<ValueFormatterParams<Row>, 'value' | 'data' | 'column'>

const meaning = <T>(map: Record<string, T> | undefined, code: unknown): T | undefined =>
  map?.[String(code)] ?? (code === '' || code === null ? undefined : map?.[String(Number(code))])

const choicesOf = (map: CodeMap, look: (code: CodeMap[string]) => Content) => ({
  choices: Object.entries(map).map(
    ([value, code]): FilterChoice => ({ value, text: code.name, look: look(code) }),
  ),
})

/** A filter over the codes of a map, each shown as its markup followed by its label. */
export const icoFilter = (map: CodeMap) => choicesOf(map, ({ ico, name }) => html`${ownMarkup(ico)}${name}`)

export const icoRenderer = ({ value }: { value?: unknown }, map: CodeMap): string =>
  meaning(map, value)?.ico ?? String(value ?? '')

/** The text that the row has for a value, or else the value itself. */
export const ValueTXT = ({ value, data, column }: Cell): unknown => {
  const name = `${column.getColId()}_txt`
  return data && name in data ? data[name] : (value ?? '')
}

export const format = {
  SQLdate: ({ value }: Pick<Cell, 'value'>): string => fromDB(value) ?? '',
  SQLTime: ({ value }: Pick<Cell, 'value'>): string => fromDB(value, 'H:i d.m.Y') ?? '',
  icoFilter: (map: CodeMap) => choicesOf(map, ({ ico, name }) => html`${ownMarkup(ico)} ${name}`),
}

const iconContext = ({ context, colDef }: Pick<ICellRendererParams<Row>, 'context' | 'colDef'>) =>
  context?.[colDef?.field ?? ''] as IconContext | undefined

function iconCell(params: ICellRendererParams<Row>): HTMLElement {
  const { value, data } = params
  const { ico, href } = iconContext(params) ?? {}
  const code = meaning(ico, value)
  if (!code) return drawn(String(value ?? ''))
  const look = code.ico ? icon(`fa-lg ${code.ico}`) : String(value)
  const [placeholder, field = ''] = /___(.+?)___/.exec(href ?? '') ?? []
  const address = placeholder && href?.replaceAll(placeholder, String(data?.[field] ?? ''))
  return drawn(href ? html`<a href=${address ?? href}>${look}</a>` : look)
}

const nothingButCell = { sortable: false, resizable: false, editable: false, suppressHeaderMenuButton: true }

/** The kinds of column that grids of deployments' scripts name by `type`. Each grid gets its own copy. */
export const columnTypes = (): Record<string, ColDef<Row>> => ({
  date: { width: 95, valueFormatter: format.SQLdate },
  join: { valueFormatter: ({ data, column }) => String(data?.[`${column.getColId()}_txt`] ?? '') },
  ico: {
    width: 50,
    ...choiceFilter,
    filterParams: ({ context, colDef }: Pick<ICellRendererParams<Row>, 'context' | 'colDef'>) =>
      choicesOf(
        iconContext({ context, colDef })?.ico ?? {},
        ({ ico, name }) => html`${icon(`fa-lg ${ico}`)} ${name}`,
      ),
    cellRenderer: iconCell,
    tooltipValueGetter: ({ context, colDef, value }) =>
      meaning((context?.[(colDef as ColDef<Row>)?.field ?? ''] as IconContext | undefined)?.ico, value)
        ?.name ?? '',
  },
  list: {
    ...choiceFilter,
    filterParams: ({ colDef }: { colDef: ColDef<Row> & { icons?: Record<string, string> } }) => ({
      choices: Object.entries(colDef.icons ?? {}).map(([value, look]) => ({
        value,
        text: value,
        look: ownMarkup(look),
      })),
    }),
    cellRenderer: ({ colDef, value }: ICellRendererParams<Row>) => {
      const look = (colDef?.icons as Record<string, string> | undefined)?.[String(value)]
      return drawn(look ? ownMarkup(look) : String(value ?? ''))
    },
  },
  checkbox: {
    ...nothingButCell,
    headerName: ' ',
    filter: false,
    floatingFilter: false,
    suppressColumnsToolPanel: true,
    width: 50,
    minWidth: 40,
    maxWidth: 40,
  },
})
