/*
 * Brings chosen and dropped files to a callback as a plain array. Neither way checks type or size
 * itself; that is left to the callback.
 */
import '../../../assets/styles/forms/attachments.css'

type Take = (files: File[]) => void

/** Gives the function that opens the browser's file chooser. */
export function fileChooser(take: Take, { accepted = '', multiple = false }): () => void {
  const input = Object.assign(document.createElement('input'), { type: 'file', accept: accepted, multiple })
  input.addEventListener('change', () => {
    const files = [...(input.files ?? [])]
    // Clearing lets the same file be chosen again with a change event. The files are copied first,
    // because this empties the input's list.
    input.value = ''
    take(files)
  })
  return () => input.click()
}

/** Lets files be dropped on an element, which shows the hint while they are over it. */
export function takeDroppedFiles(
  element: HTMLElement,
  take: Take,
  { hint = 'файл сюда', signal }: { hint?: string; signal?: AbortSignal } = {},
): void {
  const mark = (isOver: boolean) => element.classList.toggle('dz-drag-hover', isOver)
  const on = (type: 'dragover' | 'dragleave' | 'drop', act: (event: DragEvent) => void) =>
    element.addEventListener(type, (event) => event.dataTransfer?.types.includes('Files') && act(event), {
      signal,
    })
  element.classList.add('dZone')
  element.dataset.dropHint = hint
  on('dragover', (event) => {
    // Without this the browser would not allow a drop here.
    event.preventDefault()
    mark(true)
  })
  // Moving onto a child also fires dragleave, so the mark stays while the pointer remains inside.
  on('dragleave', ({ relatedTarget }) =>
    mark(relatedTarget instanceof Node && element.contains(relatedTarget)),
  )
  on('drop', (event) => {
    event.preventDefault()
    mark(false)
    take([...(event.dataTransfer?.files ?? [])])
  })
}
