import { type ContainerName, closeDialog, closeDialogs, closerOfOpen } from '../dialog/container.ts'
import { blockUI, unblock } from '../dialog/overlay.ts'
import { type Icon, tell } from '../dialog/question.ts'
import { openForm } from '../form/dialog/registry.ts'
import { openGrids } from '../form/grids.ts'
import { nullf } from '../registry.ts'
import { ajaxError } from '../server/failure.ts'
import type { Fields } from '../server/fields.ts'
import { post, type Reply, RequestFailure, recordOf } from '../server/request.ts'
import { sanitised } from '../text/sanitised.ts'

const containerFor = (id: string, wanted?: ContainerName) =>
  /^#?FormAuthETP$/.test(id) ? 'MDWindow' : wanted

/** Opens a dialog form by its area and id. */
export async function modal(
  area: string,
  id: string,
  after: () => void = nullf,
  isLocked = false,
  container?: ContainerName,
): Promise<void> {
  const dialog = await openForm(area, id, 0, { container: containerFor(id, container) })
  if (isLocked) blockUI(dialog.element)
  after()
}

interface RecordRequest {
  /** The module area and the form's id. */
  link?: string
  formId?: string
  /** The path of the record, and what is posted to it. */
  url?: string
  data?: Fields
  id?: number | string
  new?: () => void
  before?: () => void
  success?: (reply: Reply) => void
  error?: (failure: RequestFailure) => void
  finish?: () => void
}

/** Opens a dialog form with the record to edit. */
async function openRecord(request: RecordRequest): Promise<void> {
  const { link, formId, url, data, id, before, success, error, finish } = request
  if (!link || !formId || !url || !data) return
  const container = containerFor(formId)
  if (request.new && 'id' in request && !Number(id)) {
    await openForm(link, formId, 0, { container })
    before?.()
    request.new()
    return finish?.()
  }
  let reply: Reply = {}
  const loads = async (): Promise<object> => {
    before?.()
    reply = await post(url, data)
    return recordOf(reply)
  }
  try {
    await openForm(link, formId, Number(id ?? data.id) || 0, { container, loads })
  } catch (failure) {
    if (failure instanceof RequestFailure) error?.(failure)
    throw failure
  }
  success?.(reply)
  finish?.()
}

const errorSeenFor = 200

const openBoxes = () => document.querySelectorAll(':is(#MWindow, #MDWindow) > .modal-dialog')

export const modalF = {
  post: openRecord,

  error(title = 'Ошибка!', message = 'Информация не найдена'): void {
    tell('error', title, message)
    setTimeout(closerOfOpen(), errorSeenFor)
  },

  lock(isOn = false): void {
    for (const box of openBoxes())
      if (isOn) blockUI(box)
      else unblock(box)
  },

  hide: closeDialogs,

  success(grid = '', reply?: Reply): void {
    closeDialog('MWindow')
    if (reply) openGrids.get(grid)?.takeRows(reply.rows ?? [])
    else openGrids.get(grid)?.reload()
  },

  ajaxError(failure: RequestFailure): void {
    ajaxError(failure)
    closeDialogs()
  },

  result({ title, mess, status, ok }: Reply): void {
    closeDialogs()
    if (title && (status || ok)) tell((status as Icon) || 'success', title, sanitised(mess))
  },
}
