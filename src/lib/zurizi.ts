import { GConf } from './config.ts'
import { badgeChange } from './data/badges.ts'
import './data/commands.ts'
import { loadIndicators } from './data/informer.ts'
import { listcat } from './data/lists.ts'
import { startSession, takeSettings, updateList } from './data/session-data.ts'
import { data, sessionDataLoaded } from './data/settings.ts'
import { showNotice } from './dialog/notice.ts'
import { blockUI } from './dialog/overlay.ts'
import './grid/companion.ts'
import { stable } from './grid/source.ts'
import { pageInit } from './marked.ts'
import { redrawFrame } from './page/frame.ts'
import { ChangeTitle, goBack } from './page/header.ts'
import { pageDestroy } from './page/page.ts'
import { expose, getValue, nullf, returnFunc } from './registry.ts'
import { currentVisit, openLinkFunc } from './routes.ts'
import { ajaxparams, callbackGet, callbackPost } from './server/callbacks.ts'
import { ajaxError } from './server/failure.ts'
import { commands, pushSocket } from './server/push/push.ts'
import { connection, header, quietly } from './server/request.ts'
import { toHome } from './session/another-user.ts'
import { GAccessClears } from './session/marks.ts'
import { access, lock, logout, rxAccess, session, useHeaders } from './session/session.ts'
import { ClCryptoEDS, CryptoEDS } from './signing/signatures.ts'
import * as dates from './text/dates.ts'
import { fillTemplate, formatName } from './text/names.ts'
import { rand, randomText } from './text/random.ts'

const isDebug = () => Boolean(GConf.debug)

/** Forms come with the user's first click or key; a call before that waits for them. */
const later =
  (name: string) =>
  async (...values: never[]) => {
    await import('./zurizi/forms.ts')
    return returnFunc(`ZURizi.${name}`)(...values)
  }

const allLater = <Name extends string>(names: Name[], place = '') =>
  Object.fromEntries(names.map((name) => [name, later(place + name)])) as Record<
    Name,
    ReturnType<typeof later>
  >

/** The core's services under the names that markup, deployments and the console know. */
export const ZURizi = {
  get url() {
    return connection.url
  },
  get apiurl() {
    return connection.apiurl
  },
  get version() {
    return GConf.ver
  },
  get debug() {
    return isDebug()
  },
  get token() {
    return session.token
  },
  get user() {
    return session.user
  },
  get access() {
    return session.access
  },
  get sets() {
    return data.sets
  },
  get list() {
    return data.list
  },
  header,
  post: callbackPost,
  get: callbackGet,
  ajaxparams,
  ajaxError,
  stable,
  nullf,
  log: (...values: unknown[]) => isDebug() && console.log(values),
  error: (...values: unknown[]) => isDebug() && console.error(values),
  try(act: () => void = nullf) {
    try {
      act()
    } catch (failure) {
      ZURizi.error(failure)
    }
  },
  init: (isWhole = true) => (isWhole ? startSession() : useHeaders()),
  updateList,
  informs: () => quietly(loadIndicators()),
  ...allLater([
    'modal',
    'setForm',
    'setInfo',
    'changeVal',
    'sel2Ajax',
    'download',
    'downloadFromAPP',
    'contextMenu',
  ]),
  modalF: allLater(['post', 'error', 'lock', 'hide', 'success', 'ajaxError', 'result'], 'modalF.'),
  confMan: allLater(['init', 'set'], 'confMan.'),
  pageInit,
  ChangeTitle,
  waitLoad: (selector: string, act: () => void) => currentVisit().element(selector).then(act),
  goView: <T>(selector: string, act: (value: T) => void, value: T) =>
    currentVisit()
      .element(selector, true)
      .then(() => act(value)),
  goBack,
  date: dates,
  TransFromSQL: dates.TransFromSQL,
  pageInitF: {
    init: () => sessionDataLoaded.tell(),
    sets: takeSettings,
    listcat,
    filePreload: later('pageInitF.filePreload'),
    collapsed: nullf,
    loaded: false,
  },
  get ws() {
    return pushSocket() ?? {}
  },
  cmd: Object.assign(commands, { access }),
  funcs: {
    phone: {},
    ...allLater(['like', 'addJS', 'addCSS', 'toClipboard'], 'funcs.'),
    rand,
    GenPassword: (target = 'pwd', length = 9, alphabet = '') => {
      const text = randomText(length, alphabet)
      if (target === '0') return text
      const field = document.getElementById(target) as HTMLInputElement | null
      if (!field) return text
      field.type = 'text'
      field.readOnly = false
      field.value = text
      field.dispatchEvent(new Event('change', { bubbles: true }))
      field.classList.remove('empty')
      return text
    },
    ShowPWD: (target = 'pwd') => {
      const field = document.getElementById(target) as HTMLInputElement | null
      if (field) field.type = field.type === 'password' ? 'text' : 'password'
    },
    getValue,
    returnFunc,
    fillTemplate,
    formatName,
    badgeChange,
    checkSystemDMess: redrawFrame,
    openLinkFunc,
    pageDestroy,
    logout,
    lock,
    toHome,
    rxAccess,
  },
}

expose('ZURizi', ZURizi)
expose('ShowMess', showNotice)
expose('CryptoEDS', CryptoEDS)
expose('ClCryptoEDS', ClCryptoEDS)
expose('blockUI', blockUI)
expose('GAccessClears', GAccessClears)

Object.defineProperty(Date.prototype, 'toInput', {
  value(this: Date) {
    return dates.toInput(this)
  },
})

declare global {
  interface Window {
    ZURizi: typeof ZURizi
    ShowMess: typeof showNotice
  }
}
