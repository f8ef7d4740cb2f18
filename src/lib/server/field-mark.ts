const sparedAboveField = 100

/** The widget of a select or an editor is the next element. */
const drawnAs = (field: Element) =>
  field.nextElementSibling?.matches('.select-box') ? field.nextElementSibling : undefined

const labelOf = (field: HTMLElement, block: Element | null) =>
  field.closest('form')?.querySelector(`label[for="${CSS.escape(field.getAttribute('name') ?? '')}"]`) ??
  block?.querySelector('label')

function errorLine(reason: Node): HTMLElement {
  const line = document.createElement('div')
  line.className = 'tmp-error text-danger'
  const sign = document.createElement('i')
  sign.className = 'fas fa-triangle-exclamation'
  line.append(sign, ' ', reason)
  return line
}

function unfoldAround(element: Element): void {
  const folded = element.closest<HTMLDetailsElement>('details:not([open])')
  if (!folded) return
  folded.open = true
  unfoldAround(folded)
}

/** Marks a rejected field, shows the reason below it and scrolls to it. The next input removes the mark. */
export function markField(field: HTMLElement, reason?: Node): void {
  const block = field.parentElement?.closest<HTMLElement>('.form-group, div') ?? field.parentElement
  const marked = [field, drawnAs(field), labelOf(field, block), block]
  const line = reason && errorLine(reason)
  for (const one of marked) one?.classList.add('has-error')
  if (line) block?.append(line)
  const clear = () => {
    for (const one of marked) one?.classList.remove('has-error')
    line?.remove()
  }
  // The mark is on the first of several radio buttons, but the user may choose any.
  const entry = field.closest('.choices') ?? field
  entry.addEventListener('input', clear, { once: true })
  unfoldAround(field)
  field.style.scrollMarginTop = `${sparedAboveField}px`
  ;(field.checkVisibility() ? field : block)?.scrollIntoView({ behavior: 'smooth', block: 'start' })
}
