/*
 * Describes the page of one instrument, loaded from `gallery/info`. Most parts are functions of
 * the loaded record, and the `card` passed beside it lets them change, reload or extend that
 * record's page. The list of places and the list of orders are defined apart and joined to it
 * through `card.embed` and `listTab`. The status code decides both the label in the header and
 * whether the issue tab is there.
 */
import { html } from 'lit-html'
import { codeTable } from '#lib/data/codes.ts'
import * as field from '#lib/form/fields.ts'
import * as column from '#lib/grid/columns.ts'
import { gridScreen } from '#lib/grid/screen.ts'
import { columns, panel } from '#lib/page/panel.ts'
import * as fact from '#lib/record/facts.ts'
import { recordFields } from '#lib/record/fields.ts'
import { listTab, recordPage } from '#lib/record/record-page.ts'
import { fromDB } from '#lib/text/dates.ts'
import { listPanel } from '#lib/widgets/list-panel/list-panel.ts'
import { menuButton } from '#lib/widgets/popup-menu.ts'

/**
 * `cid` and `cid_txt` belong together: the first makes the owner's link and the second its text.
 * The forms below also edit fields that this type does not name, such as `model` and `dcheck`.
 */
interface Instrument {
  id: number
  invn: string
  title: string
  status: number
  /** The owner, a counterparty. */
  cid: number
  cid_txt: string
  phone?: string
  dbuy?: string
  price?: number
  weight?: number
}

/**
 * Shared by the code table and the test in `tabs`, so that the label and the issue tab cannot
 * drift apart.
 */
const inUse = 8

const statuses = codeTable({
  [inUse]: { label: 'Действующее', icon: 'fas fa-check', color: 'text-success' },
  9: { label: 'Списано', icon: 'fas fa-xmark', color: 'text-danger' },
})

/**
 * `dto` is the text shown as the place, while `dplace` goes through `fromDB` as the date of the
 * transfer.
 */
const places = listPanel<{ id: number; dplace: string; dto: string }>({
  id: 'Places',
  title: 'Где находится',
  path: 'gallery/places',
  // The id is taken from `params` and not from the loaded record, so the list needs none of the
  // record's fields to ask for its rows.
  data: ({ params }) => ({ id: params.id }),
  perPage: 5,
  columns: [
    { heading: '№', cell: (_, number) => number },
    { heading: 'Место', cell: ({ dto }) => dto, main: true },
    { heading: 'Передача', cell: ({ dplace }) => fromDB(dplace), align: 'end' },
  ],
  link: ({ id }) => `#/gallery/record/${id}`,
  empty: 'Прибор не выдавался',
  quiet: true,
})

const orders = gridScreen({
  id: 'Orders',
  path: 'registers/decree/list',
  columns: [column.text('num', 'Номер')],
})

/** A record page with all that it can have. */
export default recordPage<Instrument>({
  path: 'gallery/info',
  missing: { text: 'Прибор не найден', goTo: '#/registers' },
  name: 'Прибор',
  icon: 'fas fa-ruler',
  crumbs: [{ a: '#/registers', n: 'Журналы' }],
  parents: ({ cid, cid_txt }) => [{ a: `#/gallery/record/${cid}`, n: cid_txt }],
  title: ({ invn }) => `Прибор ${invn}`,
  description: ({ title }) => title,
  status: ({ status }) => statuses.get(status),
  // Writing off sends the status alone; a record with 9 no longer meets the condition of the issue
  // tab. `card.reload` is handed over as a bare function, so it has to work without `card` as its
  // `this` and gets the click event as its argument.
  actions: (_, card) => [
    menuButton({ label: 'Действия' }, [
      { name: 'Списать', icon: 'fas fa-ban', action: () => card.change({ status: 9 }) },
      { name: 'Журналы', icon: 'fas fa-book', href: '#/registers' },
    ]),
    html`<button type="button" class="btn btn-primary" gac="gallery/info" @click=${card.reload}>Перечитать</button>`,
  ],
  // Gives the text when the phone is missing or empty, and `false` when there is one, so the array
  // can hold a `false` that stands for no warning.
  warnings: ({ phone }) => [!phone && 'Не указан телефон владельца'],
  facts: [
    fact.reference('cid', 'Владелец', { link: '#/gallery/record/' }),
    fact.phone('phone', 'Телефон'),
    fact.date('dbuy', 'Дата приемки'),
    fact.number('price', 'Стоимость', { unit: 'руб.' }),
    fact.number('weight', 'Масса', { unit: 'кг', optional: true }),
    fact.code('status', 'Статус', statuses),
  ],
  // With status 8 the first entry is the issue tab, and with 9 it is `false`, so entries may be
  // empty. The two groups of fields in the main tab save to the same path but have separate ids,
  // and the tick sits in its own group because its options, numbers for ticks and reported
  // failures, apply to a whole group.
  tabs: ({ status }, card) => [
    status === inUse && { id: 'issue', title: 'Выдача', content: panel('', 'Прибор можно выдать') },
    {
      id: 'main',
      title: 'Общая информация',
      content: columns(
        [
          panel(
            'Средство измерения',
            recordFields(card, {
              id: 'MainFields',
              path: 'gallery/edit',
              parts: [
                field.text('title', 'Наименование'),
                field.text('model', 'Модель', { width: 6 }),
                field.number('tempmin', 'Температура', { width: 6, after: '°C' }),
                field.text('comment', 'Комментарий'),
                field.date('dcheck', 'Проверен', { width: 6 }),
                field.email('email', 'Почта', { width: 6 }),
              ],
            }),
          ),
          panel(
            'Отметки',
            recordFields(card, {
              id: 'Flags',
              path: 'gallery/edit',
              ticksAsNumbers: true,
              reportsFailure: true,
              parts: [field.tick('track', 'На контроле')],
            }),
          ),
        ],
        card.embed(places),
      ),
    },
    listTab('Приказы', orders, card, { param: 'orders' }),
  ],
})
