/*
 * Puts a rich text editor on a plain text area and warns when the stored markup holds something
 * that editing would drop. The area comes from `area`, so its label and rules work as for other
 * fields. Uploads made in the editor are handed to `holdForm` together with the form.
 */
import { sanitisedSource } from '../../text/sanitised.ts'
import { type RichTextOptions, richText } from '../../widgets/rich-text/rich-text.ts'
import { holdForm } from '../sending/pending.ts'
import { area } from './inputs.ts'
import { type FieldOptions, type Part, withStart } from './part.ts'

/** A text with formatting; the field's value is markup. */
export function formatted(name: string, label: string, options: FieldOptions & RichTextOptions = {}): Part {
  // The text area is drawn without `focus`, while `richText` still gets it through `options`.
  const { focus, ...plain } = options
  const part = area(name, label, plain)
  return withStart(part, async (form) => {
    const field = form.field<HTMLTextAreaElement>(name)!
    const onUpload = (upload: Promise<void>) => field.form && holdForm(field.form, upload)
    form.visit.on(form.element, 'filled', () => warnOfLosses(field))
    // Until the editor has loaded, nothing passes a fill on to `show`, so the form has to be
    // filled after this promise resolves.
    const show = await richText(field, form.visit, { ...options, onUpload })
    form.visit.on(form.element, 'filled', show)
  })
}

const losses = {
  'видео и другие вставки': 'iframe, video, audio, object, embed, svg',
  'поля и кнопки': 'input, select, textarea, button',
  'метки для ссылок внутри текста': '[id], a[name]',
  'адреса некоторых ссылок': 'a[href]',
  'некоторые картинки': 'img[src]',
  'общее оформление': 'style',
}

/** Editing removes what the editor can't show, so the user is warned before he changes anything. */
function warnOfLosses(field: HTMLTextAreaElement): void {
  const group = field.closest('.form-group')!
  const [stored, kept] = [field.value, sanitisedSource(field.value)].map((markup) =>
    new DOMParser().parseFromString(markup, 'text/html'),
  )
  // Counts matter, not mere presence: with two iframes stored and one kept, 2 > 1 names the loss.
  const lost = Object.entries(losses).flatMap(([what, selector]) =>
    stored!.querySelectorAll(selector).length > kept!.querySelectorAll(selector).length ? what : [],
  )
  if (!lost.length || group.querySelector('.alert')) return
  const warning = Object.assign(document.createElement('div'), {
    className: 'alert alert-warning',
    role: 'alert',
  })
  warning.textContent = `Редактор не поддерживает часть этого текста: ${lost.join(', ')}. Пока текст не изменён, всё сохранится как есть. Если изменить текст, они пропадут.`
  group.prepend(warning)
}
