import { GConf } from '../../config.ts'
import { openOnPhone, saveOnPhone, WriteFailure } from '../../device/phone.ts'
import type { ProgressView } from '../../dialog/notice.ts'
import { blockUI } from '../../dialog/overlay.ts'
import { checkAppPermissionFunc } from '../../dialog/permission.ts'
import { tell } from '../../dialog/question.ts'
import { fileNameOf, headerText, savedName, withoutPath } from '../../text/file-names.ts'
import { shownMessage } from '../failure.ts'
import { whatHappened } from '../failure-words.ts'
import { type Fields, urlEncoded } from '../fields.ts'
import { isRefusal, longWork, post, type Reply, RequestFailure } from '../request.ts'
import { type Received, TransferFailure, transfer } from './transfer.ts'

export interface DownloadOptions {
  /** The name to save the file under; by default the server's. */
  name?: string
  /** The button that was clicked; its icon turns during the download. */
  button?: Element | null
  progress?: ProgressView
  /** Fields to post; without them it is a GET request. */
  data?: Fields
}

/** Downloads a file. False when it failed, which the user has been told. */
export async function download(path: string, options: DownloadOptions = {}): Promise<boolean> {
  const { name = '', button, progress, data } = options
  if (!(await checkAppPermissionFunc('READ_EXTERNAL_STORAGE'))) return false
  const stop = turnStatusIcon(button)
  progress?.percent(0)
  try {
    const received = await transfer(path, { body: data && urlEncoded(data), onReceived: progress?.percent })
    await requireFile(received, name)
    await saveFile(
      new Blob([received.data], { type: typeOf(received) }),
      savedName(name, fileNameOf(received.header('FileName'))),
    )
    if (progress) endProgress(progress)
    return true
  } catch (failure) {
    if (!(failure instanceof TransferFailure)) throw failure
    tellNoFile(failure, 'Невозможно скачать файл!')
    return false
  } finally {
    stop()
  }
}

const typeOf = ({ data, header }: Received) => header('Content-Type') ?? data.type

const mostWords = 100_000

/**
 * With the status 200 there may also come a refusal, an empty reply or a network's login page. A reply with a file
 * name is always a file.
 */
async function requireFile(received: Received, name: string): Promise<void> {
  const { data, header } = received
  if (header('FileName')) return
  const failure = new TransferFailure(200, data.size < mostWords ? await data.text() : '', header)
  const [, words] = /(html|json)/.exec(typeOf(received)) ?? []
  if (!data.size || isRefusal(failure.reply) || (words && !name.toLowerCase().endsWith(words))) throw failure
}

function tellNoFile(failure: TransferFailure, fallback: string): void {
  const { header, status, reply } = failure
  const reason = headerText(header('error-mess')) || (reply && (shownMessage(failure) ?? reply.title))
  tell(
    'error',
    headerText(header('error-title')) || titles[status] || fallback,
    reason || whatHappened(failure),
  )
}

const titles: Record<number, string> = {
  400: 'Ошибка в запросе',
  403: 'Нет доступа',
  404: 'Файл не найден',
}

function turnStatusIcon(button?: Element | null): () => void {
  const icon = button?.querySelector('.d-status')
  if (icon) icon.className = 'd-status fas fa-spinner fa-spin'
  return () => {
    if (icon) icon.className = 'd-status fas fa-download'
  }
}

const endShownFor = 2000

function endProgress(progress: ProgressView): void {
  progress.percent(100)
  progress.message('Файл загружен')
  setTimeout(progress.close, endShownFor)
}

const isPhoneApp = () => !['browser', 'web', 'electron'].includes(GConf.platform ?? '')

/** Saves a file for the user, in the browser or in the phone app. */
export const saveFile = async (data: Blob, name: string) =>
  isPhoneApp() ? downloadFromAPP(data, name) : saveByBrowser(data, name)

const addressKeptFor = 1000

function saveByBrowser(data: Blob, name: string): void {
  const link = document.createElement('a')
  link.href = URL.createObjectURL(data)
  link.download = name
  link.click()
  setTimeout(() => URL.revokeObjectURL(link.href), addressKeptFor)
}

/** Saves a file in the phone app's folder and offers to open it. */
export async function downloadFromAPP(data: Blob, name: string): Promise<void> {
  try {
    const address = await saveOnPhone(withoutPath(name), data)
    tell('success', 'Файл загружен', `Доступен: ${address}`)
    await openOnPhone(address, data.type).catch(() => {})
  } catch (failure) {
    if (failure instanceof WriteFailure) tell('error', 'Ошибка записи файла', failure.message)
    else tell('error', 'Ошибка файловой системы', String((failure as { code?: number })?.code ?? ''))
  }
}

/** Handles a click on a plain download button, which names the path and the file. */
export async function downloadByButton(button: HTMLElement): Promise<void> {
  const unblock = blockUI(button)
  const name = button.getAttribute('filename') ?? 'file'
  try {
    const received = await transfer(button.getAttribute('url') ?? '')
    await requireFile(received, name)
    saveByBrowser(received.data, name)
  } catch (failure) {
    if (!(failure instanceof TransferFailure)) throw failure
    tellNoFile(failure, 'Невозможно скачать файл')
  } finally {
    unblock()
  }
}

/** A path with encoded parameters. */
export const withQuery = (path: string, fields: Fields) => `${path}?${urlEncoded(fields)}`

export interface ServerDocument extends Omit<DownloadOptions, 'data'> {
  /** The request that makes the document. */
  path: string
  data?: Fields
  /** The reply's field with the document's token. */
  token?: string
  /** The download path, and its parameter for the token. */
  from: string
  as?: string
}

export const noFile = { title: 'Ошибка', mess: 'Сервер не сформировал файл' }

/** The token in a reply; a reply without one is a failure. */
export function requireToken(token: unknown): string {
  if (token) return String(token)
  throw new RequestFailure(200, '', noFile)
}

/** Has the server make a document, and downloads it. */
export async function downloadDocument({
  path,
  data,
  token = 'file',
  from,
  as = 'file',
  ...rest
}: ServerDocument) {
  const reply = await post<Reply>(path, data, longWork)
  return download(withQuery(from, { [as]: requireToken(reply[token]) }), rest)
}
