import { html, nothing, render } from 'lit-html'
import '../../assets/styles/forms/form.css'
import { pageInit } from '../marked.ts'
import type { Embeddable } from '../page/embed.ts'
import { failedState } from '../page/states.ts'
import type { Visit } from '../visit.ts'
import type { FormContext } from './fields/part.ts'
import { drawParts, type Parts, startParts } from './fields/section.ts'
import { Form } from './form.ts'
import { type FieldSaving, refill, saveEachField } from './save-field.ts'

export interface SavedFieldsOptions extends FieldSaving {
  /** The id of the fields' element, and the prefix of their ids. */
  id: string
  parts: Parts
  /** The path of those selects that have none of their own. */
  helper?: string
  /** Returns the stored values, `{}` if there are none yet. With undefined the fields stay disabled. */
  load(visit: Visit): object | undefined | Promise<object | undefined>
  /** Fills the fields; needed when their names differ from those of the values. */
  fill?(form: Form, values: object): void
  /** Runs when the fields are filled and enabled. */
  ready?(form: Form): unknown
}

/** Fields that are saved one by one as they change. They are disabled until they are filled. */
export const savedFields = (options: SavedFieldsOptions): Embeddable => ({
  id: options.id,
  view: () =>
    html`<div class="saved-fields-state"></div><div class="saved-fields" id=${options.id} inert></div>`,
  enter: (visit, element) =>
    start(options, new Form(element.querySelector(`#${CSS.escape(options.id)}`)!, visit)),
})

async function start(options: SavedFieldsOptions, form: Form): Promise<void> {
  const { id, parts, helper, load, fill = refill, ready } = options
  const { element, visit } = form
  const state = element.parentElement!.querySelector<HTMLElement>('.saved-fields-state')!
  const context: FormContext = { id, isNew: false, helper }
  render(drawParts(parts, context), element)
  let started: Promise<unknown> | undefined

  async function open(): Promise<void> {
    render(nothing, state)
    try {
      started ??= startParts(parts, form, context).catch((failure) => {
        started = undefined
        throw failure
      })
      await visit.keep(started)
      pageInit(element)
      const values = await visit.keep(Promise.resolve(load(visit)))
      if (!values) return
      fill(form, values)
      saveEachField(element, options, visit)
      element.inert = false
    } finally {
      if (element.inert) render(failedState('Не удалось загрузить данные', open), state)
    }
    ready?.(form)
  }
  await open()
}
