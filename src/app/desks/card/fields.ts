/*
 * Builds the list of the card's fields and keeps its time fields in step with their boxes. The
 * desk's own parts are spliced in between the common ones, and their order in the list is the
 * order of the layout. Groups ask `dependentParts` about the form's current values to decide
 * whether they are shown. `changeForm` does not subscribe to anything, so its caller has to run it
 * after a box changes.
 */
import { html } from 'lit-html'
import type { CodeTable } from '#lib/data/codes.ts'
import * as field from '#lib/form/fields.ts'
import type { Form } from '#lib/form/form.ts'
import type { DeskDefinition } from '../desk.ts'
import { dependentParts } from './rules.ts'

/**
 * Label of the option with the value '0', which `dependentParts` takes as a mechanic who is not on
 * the staff.
 */
export const otherMechanic = ' - Другой механик - '

/** Fields that are shown while `dependentParts` has their rule as true. */
export const group = (name: keyof ReturnType<typeof dependentParts>, parts: field.Parts) =>
  field.section(name, { parts, shown: (form) => dependentParts(form.values)[name] })

/**
 * Both pairs are handled whichever box has changed: a filled time stays as it is while its box is
 * ticked, and a form without the field is skipped.
 */
export function changeForm(form: Form): void {
  startTime(form, 'outtime', 'isOut')
  startTime(form, 'enddat', 'isClose')
}

/** With its box ticked an empty time becomes the current one. If it is still that one when unticked, it is emptied. */
function startTime(form: Form, name: string, box: string): void {
  const time = form.field(name)
  if (!time) return
  if (form.isTicked(box) && !time.value) {
    form.set(name, field.now())
    // The value is read back from the field, so that unticking compares the very string that the
    // field holds. If 10:00 was filled in and then changed to 09:30, the two differ and the time
    // stays. A time loaded with the request has no mark and stays too.
    time.dataset.started = time.value
  } else if (!form.isTicked(box) && time.value === time.dataset.started) form.set(name, '')
}

export const typeField = (types: CodeTable, width = 6) =>
  field.select('typecomplaint', 'Тип:', types, { width })

/**
 * The stop code shares the group of the end time, so both appear only while the closing box is
 * ticked.
 */
export const closingFields = (stopCode: field.Parts[number]): field.Parts => [
  field.tick('isClose', 'Заявка закрыта', { width: 6 }),
  group('isClosedRequest', [field.dateTime('enddat', 'Дата завершения работ:', { width: 6 }), stopCode]),
  field.area('answer', 'Отметка о выполнении заявки:'),
  field.area('comments', 'Добавить внутренний комментарий:', {
    rows: 1,
    hint: html`<div class="oldComment"></div>`,
  }),
]

export function cardFields(desk: DeskDefinition): field.Parts {
  // Without a `unit` beside it the type field takes the width 12 instead of 6.
  const { unit, state = [], last = [], stopCode } = desk.card
  return [
    ...['address_id', 'front', 'tab_name'].map((name) => field.hidden(name)),
    field.area('complaint', 'Содержание заявки:'),
    typeField(desk.types, unit ? 6 : 12),
    ...(unit ? [unit] : []),
    ...state,
    field.select('mechanic', 'Механик:', [{ value: '0', label: otherMechanic }], {
      width: 6,
      tip: 'Назначенный механик',
      hint: html`<div class="vocationInfo text-danger" role="status"></div>`,
    }),
    group('isOtherMechanic', [field.text('txtmechanic', 'Другой механик:')]),
    group('isNotOtherMechanic', [html`<div class="executor-contacts"></div>`]),
    field.tick('conveyed', 'Принято в работу', { width: 6 }),
    ...closingFields(stopCode),
    ...last,
  ]
}
