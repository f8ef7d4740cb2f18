import type { Choice } from '#lib/data/settings.ts'
import { post, quietly } from '#lib/server/request.ts'
import { signal } from '#lib/signal.ts'
import { offersPath } from './offer.ts'

export interface Entry {
  id: number
  iname: string
  /** Of a service: VAT in per cent, and the stored name of its document template. */
  nds?: number | string
  template?: string
}

/** Services, payment terms, statuses and acquisition channels. */
const kinds = ['list', 'pay', 'status', 'channel'] as const

export type Kind = (typeof kinds)[number]

type Dictionaries = Partial<Record<Kind, Record<string, Entry>>> & {
  /** The mail server's key (-1 forbids sending) and the template of a mail's body. */
  smtp?: { srv?: number | string; html?: string }
}

/** What proposals choose from; kept until the client is loaded again. */
export const dictionaries: Dictionaries = {}

export const dictionariesLoaded = signal()

let requested = 0
let taken = 0
let latestLoad: Promise<unknown> = Promise.resolve()

export function loadSetts(): Promise<void> {
  const loading = load(++requested)
  latestLoad = quietly(loading)
  return loading
}

/** Waits for a running load, because an editor with the older entry would undo the last save. */
export async function entryOf(kind: Kind, id: number): Promise<Entry | undefined> {
  await latestLoad
  return dictionaries[kind]?.[id]
}

/** A part that the reply lacks stays as it was. */
async function load(turn: number): Promise<void> {
  const reply = await post<Dictionaries>(`${offersPath}/get`)
  if (turn < taken) return
  taken = turn
  for (const part of [...kinds, 'smtp'] as const)
    if (reply?.[part]) Object.assign(dictionaries, { [part]: reply[part] })
  dictionariesLoaded.tell()
}

export const entriesOf = (kind: Kind): Entry[] => Object.values(dictionaries[kind] ?? {})

export const choicesOf = (kind: Kind): Choice[] =>
  entriesOf(kind).map(({ id, iname }) => ({ value: String(id), label: iname }))

export const noChoice: Choice = { value: '0', label: '- не указано -' }

export const isComplete = () => kinds.every((kind) => entriesOf(kind).length > 0)

export const maySendMail = () => Number(dictionaries.smtp?.srv ?? -1) > -1
