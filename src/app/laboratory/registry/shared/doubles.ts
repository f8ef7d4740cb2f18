import { html } from 'lit-html'
import { ask } from '#lib/dialog/question.ts'
import { preference } from '#lib/preference.ts'
import type { Visit } from '#lib/visit.ts'
import type { ProtocolRow } from './protocols.ts'

/** Ids of protocols that this window has sent to the registry, though our server still lists them as unsent. */
const unrecorded = preference<string[]>('kv-fgis-unrecorded', 'window', [])

export const isUnrecorded = (id: ProtocolRow['id']) => unrecorded.get().includes(String(id))

export function noteUnrecorded(id: ProtocolRow['id'], isSent: boolean): void {
  const others = unrecorded.get().filter((one) => one !== String(id))
  unrecorded.set(isSent ? [...others, String(id)] : others)
}

export const nameOf = ({ id, prnum }: ProtocolRow) => (prnum ? `Протокол № ${prnum}` : `Протокол ${id}`)

/** Asks before protocols are sent twice: the registry doesn't notice that, and "select all" ticks them again. */
export async function confirmDoubles(rows: ProtocolRow[], visit?: Visit): Promise<boolean> {
  const doubles = rows.filter(({ id }) => isUnrecorded(id))
  if (!doubles.length) return true
  const answer = await ask({
    icon: 'warning',
    title: 'Эти протоколы уже могут быть во ФГИС',
    text: html`<ul class="list-failures" tabindex="0">${doubles.map((row) => html`<li>${nameOf(row)}</li>`)}</ul>
      <p class="mt-3 mb-0">Сначала поищите их среди черновиков: повторная отправка создаст дубликат.</p>`,
    buttons: [
      { id: 'no', label: 'Отмена' },
      { id: 'yes', label: 'Отправить повторно', look: 'danger' },
    ],
    visit,
  })
  return answer?.button === 'yes'
}
