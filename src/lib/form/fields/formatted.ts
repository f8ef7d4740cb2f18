import { sanitisedSource } from '../../text/sanitised.ts'
import { type RichTextOptions, richText } from '../../widgets/rich-text/rich-text.ts'
import { holdForm } from '../sending/pending.ts'
import { area } from './inputs.ts'
import type { FieldOptions, Part } from './part.ts'

/** A text with formatting; the field holds it as markup. */
export function formatted(name: string, label: string, options: FieldOptions & RichTextOptions = {}): Part {
  const { focus, ...plain } = options
  const part = area(name, label, plain)
  return {
    ...part,
    async start(form, context) {
      part.start?.(form, context)
      const field = form.field<HTMLTextAreaElement>(name)!
      const onUpload = (upload: Promise<void>) => field.form && holdForm(field.form, upload)
      form.visit.on(form.element, 'filled', () => warnOfEmbeds(field))
      const editor = await richText(field, form.visit, { ...options, onUpload })
      form.visit.on(form.element, 'filled', () => {
        if (editor.value !== field.value) editor.value = sanitisedSource(field.value)
      })
    },
  }
}

/** The editor gets only cleaned markup, so a save would drop these without a word. */
function warnOfEmbeds(field: HTMLTextAreaElement): void {
  const group = field.closest('.form-group')!
  if (!/<(iframe|video|audio|object|embed|svg)\b/i.test(field.value) || group.querySelector('.alert')) return
  const warning = Object.assign(document.createElement('div'), {
    className: 'alert alert-warning',
    role: 'alert',
  })
  warning.textContent =
    'В тексте есть видео или другие вставки, которых редактор не поддерживает. Если сохранить текст, они пропадут.'
  group.prepend(warning)
}
