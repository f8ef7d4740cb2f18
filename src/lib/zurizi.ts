import { GConf } from './config.ts'
import { badgeChange } from './data/badges.ts'
import './data/commands.ts'
import { loadIndicators } from './data/informer.ts'
import { listcat } from './data/lists.ts'
import { startSession, takeSettings, updateList } from './data/session-data.ts'
import { data, sessionDataLoaded } from './data/settings.ts'
import { closeDialogs } from './dialog/container.ts'
import { showNotice } from './dialog/notice.ts'
import { blockUI } from './dialog/overlay.ts'
import './grid/companion.ts'
import { stable } from './grid/source.ts'
import { lazy } from './lazy.ts'
import { pageInit } from './marked.ts'
import { redrawFrame } from './page/frame.ts'
import { ChangeTitle, goBack } from './page/header.ts'
import { pageDestroy } from './page/page.ts'
import { expose, getValue, nullf, returnFunc } from './registry.ts'
import { currentVisit, openLinkFunc } from './routes.ts'
import { ajaxparams, callbackGet, callbackPost } from './server/callbacks.ts'
import { ajaxError } from './server/failure.ts'
import type { Fields } from './server/fields.ts'
import { userPicture } from './server/files/picture.ts'
import { commands, pushSocket } from './server/push/push.ts'
import { connection, header, quietly } from './server/request.ts'
import { GAccessClears } from './session/marks.ts'
import { access, lock, logout, rxAccess, session, useHeaders } from './session/session.ts'
import { ClCryptoEDS, CryptoEDS } from './signing/signatures.ts'
import { DaDataAdd } from './text/address-text.ts'
import * as dates from './text/dates.ts'
import { fillTemplate, formatName } from './text/names.ts'
import { rand, randomText } from './text/random.ts'
import { phone } from './zurizi/phone.ts'

const isDebug = () => Boolean(GConf.debug)

/** Loads the functions for forms, soon after the first screen or when one of them is called. */
export const loadForms = () => import('./zurizi/forms.ts')

const later =
  (name: string) =>
  async (...values: never[]) => {
    await loadForms()
    return returnFunc(`ZURizi.${name}`)(...values)
  }

const allLater = <Name extends string>(names: Name[], place = '') =>
  Object.fromEntries(names.map((name) => [name, later(place + name)])) as Record<
    Name,
    ReturnType<typeof later>
  >

const setUp = () => pageInit()

/** The core's functions, by the names that markup, deployments and the console use. */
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
    tips: setUp,
    tooltip: setUp,
    material: setUp,
    collapsed: nullf,
    loaded: false,
  },
  get ws() {
    return pushSocket() ?? {}
  },
  cmd: Object.assign(commands, { access }),
  funcs: {
    phone,
    ...allLater(['like', 'addJS', 'addCSS', 'toClipboard'], 'funcs.'),
    comments: {
      // When that code is loaded, the event no longer has its `currentTarget`.
      add: async ({ currentTarget }: Event) =>
        currentTarget instanceof HTMLElement &&
        (await import('./form/markup/comments.ts')).addComment(currentTarget),
      success: closeDialogs,
    },
    uploads: setUp,
    DaDataAdd,
    ava: userPicture,
    sleep: (milliseconds: number) => new Promise((resolve) => setTimeout(resolve, milliseconds)),
    listFindByID: <T extends { id: unknown }>(list: Record<string, T> | T[], id: unknown) =>
      Object.values(list).find((entry) => entry.id === Number(id)) ?? false,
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
    ...lazy(() => import('./session/another-user.ts'), 'toHome'),
    rxAccess,
  },
}

expose('ZURizi', ZURizi)
expose('ShowMess', showNotice)
expose('CryptoEDS', CryptoEDS)
expose('ClCryptoEDS', ClCryptoEDS)
expose('blockUI', blockUI)
expose('GAccessClears', GAccessClears)
expose('attrDefault', (element: HTMLElement, name: string, usual: unknown) => element.dataset[name] ?? usual)
expose('pluginsService', { init: setUp, inputSelect: setUp, sortablePortlets: setUp })
window.CustData ??= {}

Object.defineProperty(Date.prototype, 'toInput', {
  value(this: Date) {
    return dates.toInput(this)
  },
})

declare global {
  interface Window {
    ZURizi: typeof ZURizi
    ShowMess: typeof showNotice
    /** Fields that a form with this name in its markup sends along; scripts may replace them. */
    CustData?: Fields
  }
}
