import { html, nothing } from 'lit-html'
import { isSignedIn } from '#lib/session/session.ts'
import { fromDB } from '#lib/text/dates.ts'
import { line, publicPage } from './public-page.ts'

interface ProtocolInfo {
  ok?: boolean
  /** Number, date of approval, address and status. */
  res?: { prnum?: string; pdate?: string; address?: string; status_txt?: string }
  /** The protocol's id. */
  pid?: number
}

export default publicPage<ProtocolInfo>({
  subject: 'pr',
  heading: 'Информация о выпущенном протоколе',
  draw({ ok, res }) {
    if (!ok) return undefined
    const { prnum, pdate, address, status_txt } = res ?? {}
    const title = `Протокол ${prnum ? `№ ${prnum} ` : ''}${pdate ? `от ${fromDB(pdate)}` : ''}`
    return html`${prnum || pdate ? html`<h2>${title}</h2>` : nothing}
      ${line('Адрес: ', address)} ${line('Статус: ', status_txt)}`
  },
  // Replaced, or Back would lead here and straight on again.
  drawn: ({ ok, pid }) =>
    ok && Number(pid) > 0 && isSignedIn() && location.replace(`#/laboratory/protocols/${pid}`),
})
