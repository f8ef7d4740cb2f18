import { html } from 'lit-html'
import { CropArea } from '../../widgets/crop-area/crop-area.ts'
import { acceptedTypes, type CropRules } from '../../widgets/crop-area/picture.ts'
import { fileChooser, takeDroppedFiles } from '../attachments/picking.ts'
import type { Form } from '../form.ts'
import type { Values } from '../values.ts'
import { type FieldOptions, labelled, type Part } from './part.ts'

type Rules = CropRules & {
  /** Shows the line on which a signature is written. */
  guide?: boolean
}

export interface PictureOptions extends Pick<FieldOptions, 'width' | 'hint' | 'required' | 'only'> {
  /** The id of the area. */
  id: string
  rules: Rules | ((form: Form) => Rules)
  /** A field that changes the rules when it changes. */
  by?: string
  /** The address of the stored picture. */
  stored?(record: Values): string | undefined
}

/** A picture that the user crops. The field's value is JSON, and is only sent if there is a new picture. */
export function picture(
  name: string,
  label: string,
  { id, rules, by, stored, ...options }: PictureOptions,
): Part {
  const part = labelled(
    name,
    label,
    options,
    () => html`<div class="crop-area" id=${id}></div><input type="hidden" name=${name} disabled />`,
  )
  return {
    ...part,
    start(form) {
      const { element, visit } = form
      const field = form.field(name)!
      const place = element.querySelector<HTMLElement>(`#${id}`)!
      const take = ([file]: File[]) => file && area.take(file)
      const area: CropArea = new CropArea(
        place,
        {
          rules: () => (typeof rules === 'function' ? rules(form) : rules),
          choose: fileChooser(take, { accepted: acceptedTypes.join() }),
          changed(result) {
            Object.assign(field, { value: result, disabled: !result })
            field.dispatchEvent(new Event('change', { bubbles: true }))
          },
        },
        visit,
      )
      takeDroppedFiles(place, take, { signal: visit.signal })
      if (by) form.on(by, area.restart)
      visit.on(element, 'submit', area.confirm)
      visit.on(element, 'filled', ({ detail }) => {
        const address = stored?.({ ...detail })
        if (address) area.showStored(address)
      })
    },
  }
}
