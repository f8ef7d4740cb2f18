import { html, nothing, render } from 'lit-html'
import '../../../assets/styles/forms/select-box.css'
import type { Form } from '../form.ts'
import { type FieldOptions, fieldId, labelled, type Part, startValue, withStart } from './part.ts'

const tagsIn = (text: string) => [
  ...new Set(
    text
      .split(',')
      .map((tag) => tag.trim())
      .filter(Boolean),
  ),
]

/** Words that become removable tags by Enter or a comma; the field holds them joined by commas. */
export function tags(name: string, label: string, options: FieldOptions = {}): Part {
  const part = labelled(
    name,
    label,
    options,
    (context) => html`<div class="select-box multiple form-control tags-box">
      <span class="select-tags"></span>
      <input class="select-field" id=${fieldId(context, name)} placeholder=${options.placeholder ?? nothing} autocomplete="off" />
      <input hidden name=${name} .value=${startValue(options, context)} />
    </div>`,
  )
  return withStart(part, (form) => startTags(form, form.field<HTMLInputElement>(name)!))
}

function startTags({ visit, element }: Form, field: HTMLInputElement): void {
  const box = field.parentElement!
  const typed = box.querySelector<HTMLInputElement>('.select-field')!

  function draw() {
    typed.disabled = field.disabled
    render(
      tagsIn(field.value).map(
        (tag) => html`<span class="select-tag">${tag}<button
          type="button" class="btn-close" aria-label="Убрать ${tag}" ?disabled=${field.disabled} @click=${() => remove(tag)}
        ></button></span>`,
      ),
      box.querySelector<HTMLElement>('.select-tags')!,
    )
  }

  function hold(tags: string[]) {
    if (field.value === tags.join(',')) return
    field.value = tags.join(',')
    draw()
    for (const type of ['input', 'change']) field.dispatchEvent(new Event(type, { bubbles: true }))
  }

  const remove = (tag?: string) => hold(tagsIn(field.value).filter((one) => one !== tag))

  function takeTyped() {
    if (!typed.value) return
    hold(tagsIn(`${field.value},${typed.value}`))
    typed.value = ''
  }

  visit.on(typed, 'input', () => typed.value.includes(',') && takeTyped())
  visit.on(typed, 'blur', takeTyped)
  visit.on(typed, 'keydown', (event) => {
    if (event.key === 'Backspace' && !typed.value && !event.repeat) remove(tagsIn(field.value).at(-1))
    if (event.key !== 'Enter') return
    event.preventDefault()
    takeTyped()
  })
  visit.on(box, 'click', ({ target }) => target === box && typed.focus())
  visit.on(element, 'filled', draw)
  draw()
}
