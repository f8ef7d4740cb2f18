/*
 * Describes the page of the risk register: a grid of risks grouped by category, the form that adds
 * or edits a risk, and a second tab with settings. The two code tables feed both the grid's scale
 * columns and the form's selects, so a code reads the same in both places. The rating has a column
 * but no field in the form. After a save the form asks for the grid again through `risks`.
 */
import { codeTable } from '#lib/data/codes.ts'
import { clearTyped } from '#lib/form/clear.ts'
import * as field from '#lib/form/fields.ts'
import { settingsTab } from '#lib/form/settings.ts'
import * as column from '#lib/grid/columns.ts'
import type { List } from '#lib/grid/screen.ts'
import type { Page } from '#lib/page/page.ts'
import { settingsHead } from '#lib/page/tabs.ts'
import type { Row } from '#lib/server/request.ts'
import { register } from './register.ts'

/**
 * One palette for both scales and the rating, so a change of shade here reaches them together.
 */
const colours = { green: '#63be7b', lime: '#b1d580', yellow: '#ffeb84', orange: '#fbaa77', red: '#f8696b' }

/**
 * The codes run 0, 1, 2, 4, 8, so a level's place in the list is not its code: the fourth level is
 * 4 and the fifth is 8.
 */
const probabilities = codeTable({
  0: { label: 'Очень низкая', background: colours.green },
  1: { label: 'Низкая', background: colours.lime },
  2: { label: 'Средняя', background: colours.yellow },
  4: { label: 'Высокая', background: colours.orange },
  8: { label: 'Очень высокая', background: colours.red },
})

const impacts = codeTable({
  0: { label: 'Очень слабое', background: colours.green },
  1: { label: 'Слабое', background: colours.lime },
  2: { label: 'Среднее', background: colours.yellow },
  4: { label: 'Сильное', background: colours.orange },
  8: { label: 'Очень сильное', background: colours.red },
})

/**
 * Thresholds are tried from the highest down, so the first match wins: 16 is red, 8 and 15 are
 * orange, 1 to 7 are yellow, 0 is green. A negative or unreadable value gets no colour.
 */
function colourOfRisk({ assessment_txt: value }: Row): string | undefined {
  // `Number('')` and `Number(null)` are both 0, which would paint an unrated risk green. NaN fails
  // every comparison below and leaves the cell uncoloured.
  const risk = value === '' || value === null ? Number.NaN : Number(value)
  if (risk > 15) return colours.red
  if (risk > 7) return colours.orange
  if (risk > 0) return colours.yellow
  return risk === 0 ? colours.green : undefined
}

/**
 * The `List` annotation spares TypeScript from inferring the type out of an initialiser that
 * mentions `risks` itself. `reload` must stay a function, because the constant has no value yet
 * while `register` runs.
 */
const risks: List = register({
  path: 'registers/risks',
  list: {
    id: 'RisksList',
    groups: ['pid'],
    groupsOpen: true,
    groupColumn: { heading: 'Категория', width: 165 },
    columns: [
      column.reference('pid', 'Категория', { groupsByText: true }),
      column.text('descrt', 'Описание риска', { grows: true, width: 240 }),
      column.group('Оценка', [
        column.scale('probability', 'Вероятности', probabilities, { width: 115 }),
        column.scale('severity', 'Влияния', impacts, { width: 115 }),
        column.reference('assessment', 'Риска', { width: 80, className: 'grid-rating', color: colourOfRisk }),
      ]),
      column.text('effects', 'Возможные последствия', { grows: true, width: 200 }),
      column.text('measures', 'Мероприятия по снижению', { grows: true, width: 200 }),
      column.text('comments', 'Комментарий'),
    ],
  },
  entry: {
    id: 'FormRegRisksEdit',
    title: { add: 'Новый риск', edit: 'Редактирование риска' },
    size: 'lg',
    fields: [
      field.lookup('pid', 'Категория'),
      field.area('descrt', 'Описание риска'),
      field.select('probability', 'Вероятность', probabilities, { width: 6 }),
      field.select('severity', 'Влияние', impacts, { width: 6 }),
      field.area('effects', 'Возможные последствия'),
      field.area('measures', 'Мероприятия по снижению'),
      field.text('comments', 'Комментарий'),
    ],
    saved: { reload: () => risks },
    more: { clears: clearTyped },
  },
  add: { label: 'Риск', hint: 'Добавить риск' },
  opensBy: ['click', 'menu'],
})

export default {
  tabs: [
    { id: 'list-risks', title: 'Риски', view: risks.view, show: risks.enter },
    {
      id: 'list-tsettings',
      ...settingsHead,
      ...settingsTab({
        path: 'registers/risks',
        parts: [
          field.number('review_months', 'Пересматривать риски, раз в … месяцев', {
            width: 4,
            min: 1,
            max: 36,
          }),
          field.tick('notify', 'Напоминать ответственному о пересмотре'),
        ],
      }),
    },
  ],
} satisfies Page
