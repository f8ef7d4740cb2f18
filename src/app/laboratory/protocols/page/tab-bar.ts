import { html, nothing } from 'lit-html'
import { rememberTab } from '#lib/page/tabs.ts'
import { menuButton } from '#lib/widgets/popup-menu.ts'
import type { OpenProtocol } from '../open-protocol.ts'
import type { ProtocolTab } from '../running-kind.ts'
import { showStart } from '../scrolling.ts'

const maxLinks = 6

const menuName = ({ menuName, sname }: ProtocolTab) => menuName ?? sname

/** Links to the tabs; on a phone, and for a kind with many tables, a drop-down with steps to either side. */
export function tabBar(protocol: OpenProtocol, tabs: ProtocolTab[], open: ProtocolTab) {
  // A check may have sent the user to a table that no link leads to.
  const offered = tabs.filter((tab) => tab === open || !tab.isHidden)
  const hasLinks = offered.filter(({ id }) => id.startsWith('list-tab-')).length <= maxLinks

  function changePage({ id }: ProtocolTab): void {
    rememberTab(id)
    protocol.showTab(id)
    showStart(document.querySelector('.prtcontent')!)
  }

  function link(tab: ProtocolTab) {
    const choose = (event: Event) => {
      event.preventDefault()
      // Keeps the handler of the core's tabs from switching the panes, which this template does.
      event.stopPropagation()
      changePage(tab)
    }
    return html`<li class=${tab === open ? 'active' : ''} role="presentation">
      <a href="#" role="tab" data-id=${tab.id} title=${tab.title ?? nothing} aria-selected=${tab === open} @click=${choose}>
        <i class=${tab.ico ?? nothing} aria-hidden="true"></i> <span>${tab.sname}</span>
      </a>
    </li>`
  }

  function chPage(step: number, hint: string, icon: string) {
    return html`<button type="button" class="btn btn-secondary" title=${hint} aria-label=${hint}
      @click=${() => changePage(offered.at((offered.indexOf(open) + step) % offered.length)!)}>
      <i class="fas ${icon}" aria-hidden="true"></i>
    </button>`
  }

  const entries = () =>
    offered.map((tab) => ({
      name: menuName(tab),
      icon: tab.ico,
      tooltip: tab.title,
      action: () => changePage(tab),
    }))

  return html`<ul class="nav nav-tabs prttabs" role="tablist" ?hidden=${!hasLinks}>${offered.map(link)}</ul>
    <div class="btn-group pages ${hasLinks ? 'on-phone' : ''}">
      ${chPage(-1, 'Предыдущая таблица', 'fa-chevron-left')}
      ${menuButton({ label: menuName(open).replace('Таб. №', ''), icon: open.ico }, entries)}
      ${chPage(1, 'Следующая таблица', 'fa-chevron-right')}
    </div>`
}
