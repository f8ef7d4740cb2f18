import { GConf } from '../config.ts'
import { copyText } from '../device/clipboard.ts'
import { loadScript } from '../device/script.ts'
import { filePreload } from '../form/attachments/marked.ts'
import { fillForm, fillInfo } from '../form/fill.ts'
import { showLike } from '../form/markup/comments.ts'
import { asNameAndVal, changeVal } from '../form/save-field.ts'
import { fillSettings, startSettings } from '../form/settings.ts'
import type { Fields } from '../server/fields.ts'
import { type DownloadOptions, download, downloadFromAPP } from '../server/files/download.ts'
import type { Reply } from '../server/request.ts'
import { ownMarkup } from '../text/sanitised.ts'
import { contextMenu } from '../widgets/popup-menu.ts'
import { type ServerSelectOptions, serverSelect } from '../widgets/select/server-select.ts'
import { ZURizi } from '../zurizi.ts'
import { modal, modalF } from './dialogs.ts'

const elementNamed = (id: string) => document.getElementById(id.replace(/^#/, ''))

const withElement =
  <Rest extends unknown[]>(act: (element: HTMLElement, ...rest: Rest) => unknown) =>
  (id: string, ...rest: Rest) => {
    const element = elementNamed(id)
    if (element) return act(element, ...rest)
  }

interface OldDownloadOptions {
  link?: string
  name?: string
  finish?: () => void
  ds?: Element
  /** The id of a progress notice's element. */
  noty?: string
  data?: Fields
}

async function downloadByName(
  path: string | OldDownloadOptions,
  name = '',
  options: OldDownloadOptions = {},
  button?: Element,
): Promise<void> {
  const chosen = typeof path === 'string' ? { link: path, name, ...options } : path
  try {
    await download(chosen.link ?? '', {
      name: chosen.name,
      data: chosen.data,
      button: button ?? chosen.ds,
      progress: chosen.noty ? progressIn(chosen.noty) : undefined,
    })
  } finally {
    chosen.finish?.()
  }
}

/** The bar and the message line of a notice in markup. */
function progressIn(id: string): DownloadOptions['progress'] {
  const part = (selector: string) => elementNamed(id)?.querySelector<HTMLElement>(selector)
  const write = (selector: string) => (text: string) => {
    const line = part(selector)
    if (line) line.textContent = text
  }
  const close = () => part('.noty_close')?.click()
  return {
    title: write('.alert-title'),
    message: write('.alert-message'),
    fail: write('.alert-message'),
    percent(value) {
      const bar = part('.progress-bar')
      if (bar) bar.style.width = bar.textContent = `${value}%`
    },
    done: close,
    close,
  }
}

interface OldSelectOptions extends ServerSelectOptions {
  /** What is sent with each request. */
  pm?: Fields
  minimumInputLength?: number
  min?: number
}

function selectByServer(selector: string, path: string, options: OldSelectOptions = {}): void {
  const { pm, minimumInputLength, min, ...rest } = options
  for (const select of document.querySelectorAll<HTMLSelectElement>(selector))
    serverSelect(select, path, { ...rest, d: pm, minimum: minimumInputLength ?? min ?? 0 })
}

const versionFolder = (path: string, isAbsolute: boolean) => (isAbsolute ? path : `/${GConf.ver}/${path}`)

interface FieldBinding {
  url?: string
  data?: Fields
  rev?: boolean
  funcBefore?: (event: Event) => void
}

Object.assign(ZURizi, {
  modal,
  modalF,
  confMan: {
    init: withElement((pane, path: string, after?: (reply: Reply) => void) =>
      startSettings(pane, path, after),
    ),
    set: withElement(fillSettings),
  },
  changeVal: (event: Event & { data?: FieldBinding }, binding = event.data) => {
    if (!binding?.url) return
    binding.funcBefore?.(event)
    return changeVal(event, {
      path: binding.url,
      data: binding.data,
      as: binding.rev ? asNameAndVal : undefined,
    })
  },
  contextMenu: (event: MouseEvent, items: string[]) =>
    contextMenu(
      event,
      items.map((item) => ownMarkup(item)),
    ),
  setForm: withElement(fillForm),
  setInfo: withElement(fillInfo),
  sel2Ajax: selectByServer,
  download: downloadByName,
  downloadFromAPP,
})

Object.assign(ZURizi.pageInitF, { filePreload })

Object.assign(ZURizi.funcs, {
  like: showLike,
  async addJS(path: string, isAbsolute = false, after?: () => void) {
    if (await loadScript(`${versionFolder(path, isAbsolute)}.js`)) after?.()
  },
  addCSS(path: string, isAbsolute = false) {
    const href = `${versionFolder(path, isAbsolute)}.css`
    document.body.append(Object.assign(document.createElement('link'), { rel: 'stylesheet', href }))
  },
  async toClipboard(
    text = '',
    success?: () => void,
    failure = () => console.error('Unable to write to clipboard.'),
  ) {
    if (await copyText(text)) success?.()
    else failure()
  },
})
