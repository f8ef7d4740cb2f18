import { html, nothing } from 'lit-html'
import type { Fields } from '../../server/fields.ts'
import { userPicture } from '../../server/files/picture.ts'
import { header, post } from '../../server/request.ts'
import { plainText, sanitised } from '../../text/sanitised.ts'
import type { Choice } from '../choice-list.ts'
import type { Entry, Source } from './search.ts'
import { type BoxOptions, type SelectBox, selectBox } from './select-box.ts'

/** An entry as the server sends it. Its texts may be markup. */
export interface ServerEntry {
  id: number | string
  title?: string
  /** The label, if there is no title. */
  text?: string
  /** A second, smaller line. */
  hint?: string
  /** Complete markup, instead of title and hint. */
  html?: string
  /** File name of a staff member's picture. */
  ava?: string
  titleClass?: string
  hintClass?: string
}

interface SelectList {
  items?: ServerEntry[]
  total_count?: number
}

export interface ServerSelectOptions extends BoxOptions {
  /** Sent with each request; a function is called each time. */
  d?: Fields | (() => Fields)
  minimum?: number
  refusal?: Source['refusal']
  /** `picked` gets the entry with plain texts too. */
  look?: (entry: ServerEntry) => Choice['look']
  picked?: (entry: ServerEntry) => void
}

const pageSize = 25
const pause = 250
const maxChosen = 6
const lastServiceAccount = 90

const titleOf = ({ title, text }: ServerEntry) => title ?? text ?? ''

function usualLook(entry: ServerEntry): Choice['look'] {
  const { id, hint, ava, titleClass = '', hintClass = '' } = entry
  const title = html`<span class=${titleClass}>${sanitised(titleOf(entry))}</span>`
  const second = hint ? html`<small class="choice-hint ${hintClass}">${sanitised(hint)}</small>` : nothing
  if (ava && Number(id) > lastServiceAccount)
    return html`<span class="choice-person"><img src=${userPicture(48, ava)} width="48" height="48" alt="" /><span>${title}${second}</span></span>`
  if (!hint && entry.html) return html`${sanitised(entry.html, { pictures: true })}`
  return html`${title}${second}`
}

function serverList(path: string, options: ServerSelectOptions): Source {
  const { d = {}, minimum, refusal, look, picked } = options
  function entryOf(item: ServerEntry): Entry {
    const title = plainText(titleOf(item))
    const plain = { ...item, title, hint: plainText(item.hint) }
    return {
      value: String(item.id),
      title,
      look: look ? look(plain) : usualLook(item),
      picked: () => picked?.(plain),
    }
  }
  return {
    pause,
    minimum,
    refusal,
    async find(q, page) {
      const fields = { q, page, lim: pageSize, d: typeof d === 'function' ? d() : d }
      const reply = await post<SelectList>(path, fields, { headers: { ...header, Out: 'sel2' } })
      return { entries: (reply.items ?? []).map(entryOf), more: page * pageSize < (reply.total_count ?? 0) }
    },
  }
}

/** A select whose entries are found by the server, page by page, and shown in its order. */
export const serverSelect = (
  select: HTMLSelectElement,
  path: string,
  options: ServerSelectOptions = {},
): SelectBox => selectBox(select, serverList(path, options), { maxChosen, ...options })
