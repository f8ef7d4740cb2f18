import { whenDrawn } from '../marked.ts'

/** Inputs with a hint line, or with a label that moves away for the typed text. */
whenDrawn('input[data-hint], input.floating-label', (element) => {
  const input = element as HTMLInputElement
  const line = (className: string, text: string) =>
    Object.assign(document.createElement('span'), { className, textContent: text })
  if (input.dataset.hint) input.after(line('form-text', input.dataset.hint))
  if (input.classList.contains('floating-label')) input.before(line('floating-label-text', input.placeholder))
  const follow = () => input.classList.toggle('empty', !input.value)
  input.addEventListener('input', follow)
  input.addEventListener('change', follow)
  follow()
})
