import { html, render } from 'lit-html'
import type { DialogForm } from '#lib/form/dialog/definition.ts'
import { openFor } from '#lib/form/dialog/dialog-form.ts'
import { type Embeddable, embed } from '#lib/page/embed.ts'
import { failedState, loadingState } from '#lib/page/states.ts'
import type { Visit } from '#lib/visit.ts'
import { users } from '../../employee.ts'
import '../../users.css'

/** Content that is rendered once its data has loaded; a failed load can be repeated. */
export function loaded<T>(
  id: string,
  load: () => Promise<T>,
  draw: (data: T, place: HTMLElement, visit: Visit) => unknown,
): Embeddable {
  async function enter(visit: Visit, place: HTMLElement): Promise<void> {
    render(loadingState, place)
    const data = await visit.keep(load()).catch((failure) => {
      render(
        failedState('Не удалось загрузить данные', () => enter(visit, place)),
        place,
      )
      throw failure
    })
    draw(data, place, visit)
  }
  return { id, view: () => loadingState, enter }
}

/** Opens a dialog that has nothing to submit around such content. */
export const showInDialog = (look: Pick<DialogForm, 'title' | 'icon' | 'size'>, content: Embeddable) =>
  openFor(
    {
      area: users,
      id: content.id,
      submit: false,
      view: ({ visit }) => html`${embed(content, visit)}`,
      ...look,
    },
    0,
  )
