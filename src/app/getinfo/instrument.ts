/*
 * Draws the public page of a measuring instrument from the reply's `res`. The shared public page
 * makes the request and calls `draw` or, after a 403, `refused`. Details without a value leave no
 * empty labels behind, and file addresses are checked before they become links.
 */
import { html, nothing } from 'lit-html'
import { connection } from '#lib/server/request.ts'
import { fromDB } from '#lib/text/dates.ts'
import { line, publicPage } from './public-page.ts'

interface Verification {
  /** Valid until, and verified on. */
  dend?: string
  dver?: string
  lab?: string
  /** Number of the certificate, and the verification mark. */
  nsvid?: string
  zcode?: string
}

interface PublicFile {
  /** Its address. */
  file: string
  name: string
}

interface Instrument {
  title?: string
  model?: string
  /** Serial number, maker and year of manufacture. */
  znum?: string
  zfact?: string
  year?: number | string
  /** Accepted on, and commissioned on. */
  dprim?: string
  dent?: string
  pover?: Verification | null
  files?: PublicFile[]
}

function verification({ dend, dver, lab, nsvid, zcode }: Verification) {
  const lines = [
    line('Поверка действует по ', fromDB(dend)),
    line('Поверено ', fromDB(dver)),
    line('Лаборатория: ', lab),
    line('№ свидетельства: ', nsvid),
    line('Знак поверки: ', zcode),
  ]
  // `line` returns the `nothing` object itself for a missing value, so comparing by identity shows
  // whether any detail is left. Without one the heading goes too.
  return lines.some((one) => one !== nothing) ? html`<h3>Поверка:</h3>${lines}` : nothing
}

function webAddress(file: string): string | undefined {
  try {
    // A relative path is resolved against the server, or against the page when no server is set. A
    // text that can't be parsed throws, and gives undefined below.
    const { protocol, href } = new URL(file, connection.url || location.href)
    // An empty `file` would resolve to the base address itself, so it is ruled out separately.
    // Schemes other than http and https, such as `javascript:`, never reach the `href`.
    return file && /^https?:$/.test(protocol) ? href : undefined
  } catch {
    return undefined
  }
}

function fileLink({ file, name }: PublicFile) {
  const address = webAddress(file)
  // A file without a usable address is still listed, by name only.
  if (!address) return html`<li>${name}</li>`
  return html`<li><a href=${address} target="_blank" rel="noopener noreferrer">
    <i class="fas fa-download" aria-hidden="true"></i> ${name}
  </a></li>`
}

/**
 * A maker 'Завод' and the year 2020 give 'Завод (2020г.)'; either may be missing, and without both
 * the line disappears. The acceptance date is shown only when there is no commissioning date.
 */
const instrument = ({ title, model, znum, zfact, year, dprim, dent, pover, files }: Instrument) =>
  html`<hgroup>
      ${title ? html`<h2>${title}</h2>` : nothing}
      ${model ? html`<p class="public-model">${model}</p>` : nothing}
      ${znum ? html`<p>Зав.№ ${znum}</p>` : nothing}
    </hgroup>
    ${line('Производство: ', [zfact, year && `(${year}г.)`].filter(Boolean).join(' '))}
    ${dent ? line('Введено в эксплуатацию: ', fromDB(dent)) : line('Приобретено: ', fromDB(dprim))}
    ${verification(pover ?? {})}
    ${Array.isArray(files) && files.length ? html`<h3>Файлы:</h3><ul>${files.map(fileLink)}</ul>` : nothing}`

export default publicPage<{ res?: Instrument }>({
  subject: 'si',
  heading: 'Информация о Средстве измерения',
  draw: ({ res }) => res && instrument(res),
  // The code is encoded because it sits inside the `from` parameter, where a character such as &
  // would cut it short.
  refused: (code) => html`<h2>Доступ ограничен!</h2>
    <a class="btn btn-primary w-100" href="#/auth/login?from=/gi/si/${encodeURIComponent(code)}">
      <i class="fas fa-user" aria-hidden="true"></i> Авторизоваться
    </a>`,
})
