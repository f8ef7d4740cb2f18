/*
 * Asks the two questions of a chart panel, one for a further filter and one for a period. Both
 * build a form, check it before it is sent and turn its fields into a value: a `Chip`, or a period
 * text by way of `inputsOf` and `periodOf`.
 */
import { html } from 'lit-html'
import { askAndSend } from '#lib/form/ask.ts'
import * as field from '#lib/form/fields.ts'
import type { Form } from '#lib/form/form.ts'
import { icon } from '#lib/text/icon.ts'
import { type Chip, listParameters, offeredBeside } from './filters.ts'
import { inputsOf, type PeriodKind, periodOf } from './period.ts'

/** Asks for one more filter beside these. */
export function askChip(chips: Chip[]): Promise<Chip | undefined> {
  // Taken once, so that the select, the lookups and `chosen` share the same filter objects.
  const offered = offeredBeside(chips)
  const chosen = (form: Form) => offered.find(({ key }) => key === form.text('filter'))
  // Each lookup is named by its filter's key, so the text of the field `filter` also names the
  // field that holds the value.
  const option = (form: Form) => form.field<HTMLSelectElement>(form.text('filter'))?.selectedOptions[0]
  return askAndSend({
    title: html`${icon('fas fa-filter')} Добавление фильтра:`,
    fields: [
      field.select(
        'filter',
        'Фильтр',
        offered.map(({ key, name }) => ({ value: key, label: name })),
        { placeholder: 'Выберите фильтр' },
      ),
      ...offered.map((filter) =>
        field.lookup(filter.key, filter.name, {
          path: filter.url,
          d: listParameters(filter, chips),
          // Compares by identity, which works because `chosen` returns an object out of `offered`.
          // Only the lookup of the chosen filter shows.
          shown: (form) => chosen(form) === filter,
        }),
      ),
    ],
    yes: html`${icon('fas fa-plus')} Добавить`,
    no: html`${icon('fas fa-xmark')} Отмена`,
    // Once a filter is chosen, its list opens without another click.
    ready: (form) => form.on('filter', () => form.open(form.text('filter'))),
    // Refuses both a form with no filter chosen and a lookup still on an option without a value.
    check: (form) => (option(form)?.value ? undefined : 'Выберите фильтр и его значение'),
    send(_, form) {
      const [filter, { value = '', text = '' } = {}] = [chosen(form), option(form)]
      return filter && { filter, value, text }
    },
  })
}

const kinds = [
  { value: 'month', label: 'Месяц' },
  { value: 'year', label: 'Год' },
  { value: 'period', label: 'Период' },
]

/**
 * Ties a field to one kind: under another kind it is both hidden and disabled.
 */
function only(kind: PeriodKind) {
  const isChosen = (form: Form) => form.text('kind') === kind
  return { shown: isChosen, enabled: isChosen }
}

const inputs = (form: Form) => ({
  kind: form.text('kind'),
  month: form.text('month'),
  year: form.text('year'),
  start: form.text('start'),
  end: form.text('end'),
})

/**
 * The dialog starts from the current period, with the inputs of the other kinds filled in from its
 * first day.
 */
export const askPeriod = (current: string): Promise<string | undefined> =>
  askAndSend({
    title: 'Укажите период: ',
    fields: [
      field.radios('kind', '', kinds, { inRow: true }),
      field.month('month', 'Месяц', only('month')),
      field.number('year', 'Год', { min: 2000, max: 2099, step: 1, ...only('year') }),
      field.date('start', 'С: ', { width: 6, ...only('period') }),
      field.date('end', 'По: ', { width: 6, ...only('period') }),
    ],
    presets: inputsOf(current),
    yes: html`${icon('fas fa-paper-plane')} Показать`,
    // An empty text is refused, as for a span that has a start but no end. `send` builds the text
    // by the same way, so what was checked is what is returned.
    check: (form) => (periodOf(inputs(form)) ? undefined : 'Укажите период'),
    send: (_, form) => periodOf(inputs(form)),
  })
