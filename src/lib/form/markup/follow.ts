import { closeDialog, hasChangedDialog } from '../../dialog/container.ts'
import { handlerNamed } from '../../registry.ts'

/** One set of listeners for the marks of all forms and links, those of later pages and dialogs too. */
export function followForms(): void {
  document.addEventListener('submit', async (event) => {
    const form = event.target as HTMLFormElement
    if (!form.matches('.api, .func')) return
    event.preventDefault()
    if (form.matches('.api')) (await import('../sending/submission.ts')).submitForm(form)
    else handlerNamed(form.dataset.func)?.()
  })

  keepDroppedFilesOut()
  ignoreHeldEnter()
  clickMovedButtons()
  document.addEventListener('click', (event) => {
    if (!(event.target instanceof Element)) return
    for (const [mark, act] of Object.entries(clicks)) {
      const element = event.target.closest<HTMLElement>(mark)
      if (element) act(element, event)
    }
  })
}

/** A file that is dropped beside its place would open in place of the client. */
function keepDroppedFilesOut(): void {
  for (const type of ['dragover', 'drop']) document.addEventListener(type, (event) => event.preventDefault())
}

/** A held Enter would send a form, then the one that takes its place, and confirm every question on the way. */
function ignoreHeldEnter(): void {
  document.addEventListener('keydown', (event) => {
    const isInForm =
      event.target instanceof Element && event.target.matches('form :is(input, select, button)')
    if (event.repeat && event.key === 'Enter' && isInForm) event.preventDefault()
  })
}

/**
 * Leaving a field may show or remove a line below it, and so move the button that is just being pressed. It gets its
 * click all the same.
 */
function clickMovedButtons(): void {
  let pressed: { button: HTMLElement; place: DOMRect; x: number; y: number } | undefined
  const buttonAt = ({ target }: Event) => (target instanceof Element ? target.closest('button') : null)
  document.addEventListener(
    'mousedown',
    (event) => {
      const button = event.button === 0 ? buttonAt(event) : null
      const { clientX: x, clientY: y } = event
      pressed = button ? { button, place: button.getBoundingClientRect(), x, y } : undefined
    },
    true,
  )
  document.addEventListener('mouseup', (event) => {
    if (!pressed || buttonAt(event) === pressed.button) return
    const { button, place, x, y } = pressed
    const { top, left } = button.getBoundingClientRect()
    const hasMoved = top !== place.top || left !== place.left
    if (button.isConnected && hasMoved && event.clientX === x && event.clientY === y) button.click()
  })
}

const stay = (_: HTMLElement, event: MouseEvent) => event.preventDefault()

const clicks: Record<string, (element: HTMLElement, event: MouseEvent) => unknown> = {
  'a.notLink': stay,
  '.sethide': (element) => element.classList.remove('sethide'),
  '.copyTo': copyIntoField,
  // A changed dialog stays until the change of page has asked about it.
  '.linkInModal': (link) =>
    hasChangedDialog() || closeDialog(link.closest('#MDWindow') ? 'MDWindow' : 'MWindow'),
  '.like': async (element) => (await import('./opinions.ts')).toggleLike(element),
  '.addNewComment': async (element) => (await import('./opinions.ts')).addComment(element),
  '.FDownload': download,
}

async function download(element: HTMLElement, event: MouseEvent): Promise<void> {
  event.preventDefault()
  const { downloadByButton } = await import('../../server/files/download.ts')
  await downloadByButton(element)
}

function copyIntoField(element: HTMLElement, event: MouseEvent): void {
  event.preventDefault()
  const field = document.getElementById(element.getAttribute('copyTo') ?? '')
  if (field instanceof HTMLInputElement || field instanceof HTMLTextAreaElement)
    field.value = element.textContent
}
