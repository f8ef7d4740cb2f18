/*
 * Gives each panel header four buttons: float, fill the screen, fold and remove. The panel's state
 * lives only in its classes `modal-panel`, `maximized` and `is-shut`; the buttons are redrawn from
 * these after each act. The acts also keep the column in step: its sorting, its height and the
 * body's `maximized-panel` class.
 */
import { html, render } from 'lit-html'
import { confirmed } from '#lib/dialog/question.ts'
import { pageInit, whenDrawn } from '#lib/marked.ts'
import { expose } from '#lib/registry.ts'
import { currentVisit } from '#lib/routes.ts'
import { lift, putBack } from './floating.ts'
import { maximizePanel } from './maximised.ts'
import { setSortable, tellResized } from './sorting.ts'

const leaving = 300

type Act = (panel: HTMLElement) => void

const control = (name: string, title: string, icon: string, act: () => void) => html`<button
  type="button"
  class="panel-control ${name}"
  title=${title}
  aria-label=${title}
  @click=${act}
><i class="fas ${icon}" aria-hidden="true"></i></button>`

/** Adds the standard controls to a panel's header, behind the panel's own. */
whenDrawn('.md-panel-controls', (header) => {
  // The block added below marks a header as done, so a second pass adds no second set of buttons.
  if (header.querySelector(':scope > .control-btn')) return
  const panel = header.closest<HTMLElement>('.panel')
  if (!panel) return
  const own = header.querySelector(':scope > .cbtn')
  const block = document.createElement('div')
  block.className = 'control-btn'
  block.append(...(own?.childNodes ?? []))
  own?.remove()
  header.append(block)
  // The body outlasts the page, so its class would otherwise stay on after leaving with a panel
  // maximised.
  currentVisit().onEnd(() => document.body.classList.remove('maximized-panel'))

  const draw = () => {
    const [floats, fills, isShut] = ['modal-panel', 'maximized', 'is-shut'].map((state) =>
      panel.classList.contains(state),
    )
    const act = (change: Act) => () => {
      change(panel)
      draw()
    }
    const withheld = (on = false) => (on ? 'nevershow' : '')
    render(
      html`${control('panel-popout hidden', 'Открепить/Закрепить', floats ? 'fa-thumbtack' : 'fa-up-right-from-square', act(popOut))}
        ${control(`panel-maximize hidden ${withheld(floats)}`, 'Во весь экран', fills ? 'fa-compress' : 'fa-expand', act(maximise))}
        ${control(`panel-toggle ${isShut ? 'closed' : ''} ${withheld(floats || fills)}`, 'Свернуть/Развернуть', 'fa-chevron-up', act(fold))}
        ${control('panel-close', 'Спрятать', 'fa-xmark', act(remove))}`,
      block,
    )
  }
  draw()
})

for (const name of ['handlePanelControls', 'sortablePortlets']) expose(name, () => pageInit())
expose('maximizePanel', maximizePanel)

const fold: Act = (panel) => panel.classList.toggle('is-shut')

const leaveFullScreen: Act = (panel) => {
  if (panel.classList.contains('maximized')) maximise(panel)
}

const popOut: Act = (panel) => {
  // `lift` measures the panel where it stands, so full screen is left and a folded panel opened
  // first; otherwise it would float at the wrong size.
  leaveFullScreen(panel)
  panel.classList.remove('is-shut')
  if (panel.classList.contains('modal-panel')) putBack(panel)
  else lift(panel)
  // The column can't be sorted while this panel floats and can be again once it is back.
  setSortable(panel.parentElement, !panel.classList.contains('modal-panel'))
  setTimeout(tellResized, leaving)
}

const maximise: Act = (panel) => {
  const fills = panel.classList.toggle('maximized')
  panel.classList.remove('is-shut')
  document.body.classList.toggle('maximized-panel', fills)
  setSortable(panel.parentElement, !fills)
  // `maximizePanel` finds its panel by the `maximized` class, so the toggle above has to come
  // first. It sets a height on the parent, which is taken off again on the way back.
  if (fills) maximizePanel()
  else panel.parentElement?.style.removeProperty('height')
  tellResized()
}

/** The panel's container is removed with it, unless it holds other panels. */
const remove: Act = async (panel) => {
  if (!(await confirmed({ title: 'Убрать эту панель?' }))) return
  // Clears the body's class, the column's height and the block on sorting, which would otherwise
  // outlive a panel removed from full screen.
  leaveFullScreen(panel)
  const holder = panel.parentElement
  // A holder with this panel as its single child goes too; with two children only the panel goes,
  // and a `.page` element stays in either case.
  const isOnlyHere = holder?.childElementCount === 1 && !holder.matches('.page')
  const leaver = isOnlyHere ? holder : panel
  leaver.classList.add('panel-leaving')
  setTimeout(() => leaver.remove(), leaving)
}
