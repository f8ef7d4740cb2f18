import { closeDialog } from '../../dialog/container.ts'
import { handlerNamed } from '../../registry.ts'
import { hasEdits } from '../../unsaved.ts'

/** Handles the marks of all forms and links with one set of listeners, also on later pages and dialogs. */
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
  document.addEventListener('click', (event) => {
    if (!(event.target instanceof Element)) return
    for (const [mark, act] of Object.entries(clicks)) {
      const element = event.target.closest<HTMLElement>(mark)
      if (element) act(element, event)
    }
  })
}

/** Otherwise the browser would open a file that is dropped beside its place. */
function keepDroppedFilesOut(): void {
  for (const type of ['dragover', 'drop']) document.addEventListener(type, (event) => event.preventDefault())
}

/** Holding Enter down must not send one form after the other, or confirm the questions on the way. */
function ignoreHeldEnter(): void {
  document.addEventListener('keydown', (event) => {
    const isInForm =
      event.target instanceof Element && event.target.matches('form :is(input, select, button)')
    if (event.repeat && event.key === 'Enter' && isInForm) event.preventDefault()
  })
}

const stay = (_: HTMLElement, event: MouseEvent) => event.preventDefault()

const clicks: Record<string, (element: HTMLElement, event: MouseEvent) => unknown> = {
  'a.notLink': stay,
  '.sethide': (element) => element.classList.remove('sethide'),
  '.copyTo': copyIntoField,
  // A dialog with unsaved edits stays open: the change of page will ask about them.
  '.linkInModal': (link) => hasEdits() || closeDialog(link.closest('#MDWindow') ? 'MDWindow' : 'MWindow'),
  '.like': async (element) => (await import('./comments.ts')).toggleLike(element),
  '.addNewComment': async (element) => (await import('./comments.ts')).addComment(element),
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
