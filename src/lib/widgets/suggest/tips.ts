import { html } from 'lit-html'
import { whenDrawn } from '../../marked.ts'
import { handlerNamed } from '../../registry.ts'
import type { Fields } from '../../server/fields.ts'
import { send } from '../../server/request.ts'
import { sanitised } from '../../text/sanitised.ts'
import type { Choice } from '../choice-list.ts'
import { suggest } from './suggest.ts'

/** An earlier text of such a field, with the values that belong to it. */
export interface Tip {
  value: string
  [field: string]: unknown
}

export interface TipOptions {
  path: string
  /** Sent with each request. */
  fields: Fields | (() => Fields)
  /** The field with a tip's text, if it isn't `value`. */
  valueField?: string
  /** The text for an empty list. */
  none?: string
  look?: (tip: Tip) => Choice['look']
  picked?: (tip: Tip) => void
}

const maxTips = 10
const pause = 250

/** Suggests earlier texts that the server knows. */
export function suggestTips(input: HTMLInputElement, options: TipOptions): void {
  const { path, fields, valueField = 'value', none, look, picked } = options
  async function find(q: string) {
    const sent = typeof fields === 'function' ? fields() : fields
    const found = await send<Tip[]>(`${path}?${new URLSearchParams({ q })}`, sent)
    const tips = found.slice(0, maxTips).map((tip) => ({ ...tip, value: String(tip[valueField] ?? '') }))
    return {
      entries: tips.map((tip) => ({
        value: tip.value,
        title: tip.value,
        look: look?.(tip),
        picked: () => picked?.(tip),
      })),
    }
  }
  suggest(input, { pause, find }, { none })
}

/** Tips for inputs in markup, which names their handlers. */
whenDrawn('input.tips', (element) => {
  const input = element as HTMLInputElement
  const attribute = (name: string) => input.getAttribute(name) ?? input.form?.getAttribute(name)
  const path = attribute('tipurl')
  input.classList.remove('tips')
  if (!path) return
  const { tipTemplates, tipSelected } = input.dataset
  const template = handlerNamed(tipTemplates) as ((tip: Tip) => unknown) | undefined
  const selected = handlerNamed(tipSelected) as ((event: Event, tip: Tip) => void) | undefined
  suggestTips(input, {
    path,
    fields: { tp: 'tip', dt: attribute('dt') ?? '', name: input.name, lg: input.getAttribute('kv') ?? '' },
    look: tipTemplates === undefined ? undefined : (tip) => html`${sanitised(template?.(tip))}`,
    picked: (tip) => selected?.(new CustomEvent('selected', { detail: tip }), tip),
  })
})
