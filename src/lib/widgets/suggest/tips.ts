import { html } from 'lit-html'
import { whenDrawn } from '../../marked.ts'
import { handlerNamed } from '../../registry.ts'
import type { Fields } from '../../server/fields.ts'
import { send } from '../../server/request.ts'
import { sanitised } from '../../text/sanitised.ts'
import type { Choice } from '../choice-list.ts'
import { suggest } from './suggest.ts'

/** A text that the server has seen in such a field before, with whatever else belongs to it. */
export interface Tip {
  value: string
  [field: string]: unknown
}

export interface TipOptions {
  path: string
  /** Sent with each request. */
  fields: Fields | (() => Fields)
  look?: (tip: Tip) => Choice['look']
  picked?: (tip: Tip) => void
}

const most = 10
const pause = 250

/** Offers what the server knows for an input. */
export const suggestTips = (input: HTMLInputElement, { path, fields, look, picked }: TipOptions): void =>
  suggest(input, {
    pause,
    async find(q) {
      const sent = typeof fields === 'function' ? fields() : fields
      const tips = await send<Tip[]>(`${path}?${new URLSearchParams({ q })}`, sent)
      return {
        entries: tips.slice(0, most).map((tip) => ({
          value: tip.value,
          title: tip.value,
          look: look?.(tip),
          picked: () => picked?.(tip),
        })),
      }
    },
  })

/** The tips that markup asks for, by names of handlers. */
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
