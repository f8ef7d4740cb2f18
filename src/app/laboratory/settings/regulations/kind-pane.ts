/*
 * Edits what a set of protocol parameters holds for one kind of assessment: number template,
 * module, minimum of instruments, print forms and documents. The stored set is loaded first, then
 * spread over the plain fields, the document slots and the print-form buttons. Two hints are
 * redrawn as the user types or chooses. The buttons and hints are rendered into placeholder
 * elements drawn with the fields, found by class name.
 */
import { html, render } from 'lit-html'
import * as field from '#lib/form/fields.ts'
import type { Form } from '#lib/form/form.ts'
import { refill } from '#lib/form/save-field.ts'
import { savedFields } from '#lib/form/saved-fields.ts'
import { isRecord } from '#lib/form/values.ts'
import type { Embeddable } from '#lib/page/embed.ts'
import { post } from '#lib/server/request.ts'
import { documentSlots, setPrm } from './document-slots.ts'
import { exampleNumber, placeholders } from './number-template.ts'
import { printForms } from './print-forms.ts'

/** What can lay out a protocol's page. */
const kindModules = [
  { value: 'per1', label: 'Периодика v.1', comment: 'Первая версия', version: 1 },
  { value: 'chast1', label: 'Частичка v.1', version: 1 },
  { value: 'full1', label: 'Полное v.1', version: 1 },
  { value: 'obsled1', label: 'Обследование v.1', version: 1 },
]

/** What the card `rk` says about the kind of assessment `tpr`. */
export const kindPane = (rk: number, tpr: number): Embeddable =>
  savedFields({
    id: `KindSet${tpr}`,
    path: 'laboratory/rk/sets/edit',
    data: { rk, tpr },
    parts: [
      field.text('pnum', 'Шаблон номера протокола', {
        width: 5,
        hint: html`<div class="number-example"></div>${placeholders.join(' ')}`,
      }),
      field.select('modname', 'Модуль протокола', kindModules, {
        width: 4,
        hint: html`<div class="module-hint"></div>`,
      }),
      field.number('rk_si', 'Минимум средств измерения', {
        width: 3,
        min: 0,
        hint: '0 — как задано в модуле',
      }),
      field.section(`PrintForms${tpr}`, {
        title: 'Печатные формы',
        parts: [html`<div class="printFormsBtn d-flex flex-wrap gap-2"></div>`],
      }),
      ...documentSlots(tpr),
    ],
    // A reply whose `res` is not a record becomes an empty set, so `fill` still runs on an object.
    async load(visit) {
      const { res } = await post('laboratory/rk/sets/info', { rk, tpr }, { visit })
      return isRecord(res) ? res : {}
    },
    // The documents need a step of their own: they arrive nested under `prm_0`, `prm_1` and so on,
    // while their fields have flat names such as `prm_0[1]`.
    fill(form, set) {
      refill(form, set)
      setPrm(form, { ...set })
      // Waits for the set, because the set tells which templates are already stored.
      render(printForms(rk, tpr, set, form.visit), partOf(form, '.printFormsBtn'))
    },
    ready(form) {
      // Typing in the template raises `input` and picking a module raises `change`; the call after
      // the loop draws the hints for the values present at the start.
      for (const type of ['input', 'change']) form.visit.on(form.element, type, () => showHints(form))
      showHints(form)
    },
  })

/**
 * The assertion holds only while the markup in `parts` keeps these class names; a renamed class
 * would give null and make `render` fail.
 */
const partOf = ({ element }: Form, selector: string) => element.querySelector<HTMLElement>(selector)!

/**
 * An empty template or an unknown module renders an empty value, which clears the earlier hint. In
 * March the template "{ПП}/{ММ}" shows "99/03".
 */
function showHints(form: Form): void {
  const example = exampleNumber(form.text('pnum'))
  render(example && html`Пример: <b>${example}</b>`, partOf(form, '.number-example'))
  // Only the first module has a comment; for the others lit-html renders the undefined value as
  // nothing and the version still appears.
  const module = kindModules.find(({ value }) => value === form.text('modname'))
  render(module && html`<div>${module.comment}</div>Версия: ${module.version}`, partOf(form, '.module-hint'))
}
