/*
 * Shows the dialog with the server's address and the versions of server and client. It is drawn
 * twice: at once with a spinner in place of the server's version, then again when the reply is
 * there or has failed. Where the patch numbers differ, the older side gets a warning icon and a
 * link to update it.
 */
import { html, nothing, render, type TemplateResult } from 'lit-html'
import '../../../assets/styles/pages/facts.css'
import '../../../assets/styles/frame/version.css'
import { assetAddress, GConf, outside } from '#lib/config.ts'
import type { Settings } from '#lib/data/settings.ts'
import { dialogForm } from '#lib/form/dialog/dialog-form.ts'
import { connection, post, quietly } from '#lib/server/request.ts'
import { differenceOf, isVersion } from './compare.ts'
import { updateClient } from './update.ts'

/** A hosted server is shown by its account's short name. */
function shownAddress(api: string, baseDomain = ''): string {
  // With the base domain `base`, the host `one.base` followed by `/api/` is shown as `one`.
  // Without a base domain, or with another ending, just the protocol is cut off.
  const address = api.replace(/^https:\/\//, '')
  const ending = `.${baseDomain}/api/`
  return baseDomain && address.endsWith(ending) ? address.slice(0, -ending.length) : address
}

async function serverVersion(): Promise<string | undefined> {
  const reply = await quietly(post<{ sets?: Settings }>('system/crmlist', { v: GConf.ver }))
  // An empty version becomes undefined too, so that the `??` in `ready` puts the failure text in
  // its place.
  return reply?.sets?.system?.version || undefined
}

/**
 * The target has either an address or an action. With an action the click's default is prevented,
 * or the placeholder `#` would change the route. Addresses starting with `http` open a new tab,
 * while routes such as `#/system/settings` stay in the window.
 */
const updateLink = (place: string, target: { href?: string; act?: () => void }) => html`<span class=${place}>
  <a
    class="text-danger"
    href=${target.href || '#'}
    target=${target.href?.startsWith('http') ? '_blank' : nothing}
    rel="noopener"
    @click=${(event: Event) => {
      if (!target.act) return
      event.preventDefault()
      target.act()
    }}
  >обновить</a>
</span>`

/**
 * How the client is renewed depends on where it runs: the Android app downloads its package, a
 * browser just reloads the page, and the rest get a link.
 */
function clientUpdate(): { href?: string; act?: () => void } {
  if (GConf.platform === 'android') return { act: updateClient }
  if (GConf.platform === 'electron') return { href: outside('desktopInstaller') }
  if (GConf.platform === 'browser') return { act: () => location.reload() }
  return { href: outside('downloadPage') }
}

/**
 * An undefined value means still loading and shows the spinner; a given link also turns on the
 * warning icon.
 */
const line = (label: string, id: string, value?: string, icon = '', link?: TemplateResult) =>
  html`<dt>${label}</dt>
    <dd>
      <i class="${icon} ${link ? 'fas fa-triangle-exclamation text-warning' : ''}" aria-hidden="true"></i>
      <span id=${id}>${value ?? html`<span class="spinner-border spinner-border-sm" role="status" aria-label="Загрузка"></span>`}</span>
      ${link}
    </dd>`

/** Only the patch numbers are compared here. */
const patchDifference = (...versions: (string | undefined)[]) => {
  // Equal first parts keep `differenceOf` from answering `other`: server 9.1.0001 and client
  // 9.0.0833 become 0.0.0001 and 0.0.0833, which gives `clientNewer`. A missing version becomes an
  // empty text, which has no third part and gives undefined.
  const [server = '', client = ''] = versions.map((version) => version?.replace(/^\d+\.\d+/, '0.0'))
  return differenceOf(server, client)
}

function draw(place: HTMLElement, version?: string): void {
  // While loading, and with the failure text in place of a version, there is no difference and so
  // no link.
  const difference = isVersion(version) ? patchDifference(version, GConf.ver) : undefined
  render(
    html`<img class="about-logo" src=${assetAddress('images/logo.svg')} alt="Korvim" />
      <dl class="facts">
        ${line('Сервер', 'srv_url', shownAddress(connection.apiurl, GConf.baseDomain))}
        ${line(
          'Версия сервера',
          'srv_version',
          version,
          'Korvim-SRV-ver-ico',
          difference === 'clientNewer'
            ? updateLink('Korvim-SRV-ver-link', { href: '#/system/settings' })
            : undefined,
        )}
        ${line(
          'Версия клиента',
          'cli_version',
          GConf.ver,
          'Korvim-CLI-ver-ico',
          difference === 'serverNewer' ? updateLink('Korvim-CLI-ver-link', clientUpdate()) : undefined,
        )}
      </dl>`,
    place,
  )
}

/** Which server the client works with, and both versions. */
export const aboutForm = dialogForm({
  area: 'system',
  id: 'FormAboutKorvim',
  title: 'О программе',
  submit: false,
  // Left empty here, since `draw` renders into it once the dialog is ready.
  view: () => html`<div class="about"></div>`,
  async ready({ element, visit }) {
    const place = element.querySelector<HTMLElement>('.about')!
    draw(place)
    draw(place, (await visit.keep(serverVersion())) ?? 'не удалось получить')
  },
})
