import { html } from 'lit-html'
import '../../../assets/styles/pages/panel.css'
import { ChangeTitle } from '../../page/header.ts'
import type { Page } from '../../page/page.ts'
import type { PageParameters } from '../../visit.ts'
import type { Values } from '../values.ts'
import type { DialogForm, Opening } from './definition.ts'
import { openFor } from './dialog-form.ts'
import { headingOf } from './look.ts'

interface FormPageOptions extends Pick<Page, 'crumb' | 'crumbs' | 'description'> {
  /** What the address asks for; by default the record with its `id`, or a new one. */
  opens?: (params: PageParameters) => { id?: number; presets?: Values }
}

/**
 * A page with one form, defined like a dialog. Leaving it asks while there are unsaved edits. After a save a stored
 * record stays on screen, and a new one is followed by an empty form, unless the form says where to go.
 */
export const formPage = <R extends object = Values>(
  form: DialogForm<R>,
  { opens = ({ id }) => ({ id }), ...page }: FormPageOptions = {},
): Page => ({
  ...page,
  title: '',
  view: () => html`<div class="form-place"></div>`,
  enter(visit, drawn) {
    const { id = 0, presets } = opens(visit.params)
    const isNew = id === 0
    const element = drawn.querySelector<HTMLElement>('.form-place')!
    const place: Opening = { page: { element, visit } }
    const { title, icon } = headingOf({ form, opening: place, isNew })
    ChangeTitle({ t: title, icon }, visit)

    const start = (opening: Opening): Promise<unknown> =>
      openFor(
        {
          ...form,
          saved: {
            stays: !isNew,
            ...form.saved,
            goes: (reply, dialog) => form.saved?.goes?.(reply, dialog) ?? (isNew && start(place)),
          },
        },
        id,
        opening,
      )
    return start({ ...place, presets })
  },
})
