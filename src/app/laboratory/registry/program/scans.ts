/*
 * Runs two long jobs over protocols, one request at a time: making signed scans again and checking
 * signatures. Both confirm first, then work through a queue of ids and show the count in a notice.
 * `succeeds` turns an ordinary failure into false, so the run goes on and the failure only lowers
 * the final count. The end of the session is thrown on and leaves the loop.
 */
import { type Progress, progressNotice, toast } from '#lib/dialog/notice.ts'
import { confirmed, tell } from '#lib/dialog/question.ts'
import type { ListFace } from '#lib/grid/screen.ts'
import { isSessionEnd, post } from '#lib/server/request.ts'
import { oneAtATime } from '#lib/session/one-at-a-time.ts'
import { protocols } from '../../protocols/record.ts'
import { type ProtocolRow, ScanState } from '../shared/protocols.ts'
import { showBrokenOff, showCount } from './notices.ts'

type List = ListFace<ProtocolRow>

const scanNoticeTime = 1500
const checkNoticeTime = 2000

const tellBusy = () => void tell('error', 'Ошибка', 'Дождитесь завершения предыдущей операции')
/**
 * Each job has its own guard, so a scan run doesn't block a signature check.
 */
const scanning = oneAtATime(tellBusy)
const checking = oneAtATime(tellBusy)

/** Only the end of the session stops a run; its notice then stays and shows how far it got. */
async function succeeds(request: Promise<unknown>, notice: Progress): Promise<boolean> {
  try {
    await request
    return true
  } catch (failure) {
    if (!isSessionEnd(failure)) return false
    showBrokenOff(notice, 'Прервано: сеанс завершен')
    throw failure
  }
}

const scanFields = { type: 'pdf', file: 'prot', gen: true, remake: true, sign: true }

/** Has the server make the signed scans of these protocols again, one after another. */
export const genProtScan = (rows: ProtocolRow[], list: List) =>
  scanning(async () => {
    const total = rows.length
    if (!total) return void tell('error', 'Ошибка!', 'Не выбраны протоколы')
    if (!(await confirmed({ title: `Запускаем процесс формирования сканов протоколов? (${total} шт.)` })))
      return

    // A separate array, because `stop` empties it and the caller's rows must stay as they are.
    const queue = rows.map(({ id }) => id)
    const notice = progressNotice('Формирование сканов', {
      icon: 'fas fa-print',
      stop() {
        // The loop ends when the queue is empty. A request already under way is still awaited and
        // counted.
        queue.length = 0
        notice.change({ icon: 'fas fa-hourglass-half', share: 100, label: 'Операция перывается...' })
      },
    })
    showCount(notice, 0, total)
    let formed = 0
    for (let done = 1; queue.length; done++) {
      const request = post(`${protocols}/download`, { id: queue.shift(), ...scanFields })
      if (await succeeds(request, notice)) formed++
      // `shift` has already taken the current id, so `queue` holds what is left: 4 done and 6
      // waiting give 40%. After a stop nothing waits, and 4 / 4 keeps the bar at 100% instead of
      // letting it fall back.
      showCount(notice, done, total, (done * 100) / (done + queue.length))
    }
    notice.change({ icon: 'fas fa-flag-checkered' })
    setTimeout(notice.close, scanNoticeTime)

    list.reload()
    // `formed` is compared with the full total, so a run stopped after 3 of 10 scans ends with the
    // warning "3 из 10".
    if (!formed) tell('error', 'Сканы не сформированы', 'Проверьте настройки РК и подгруженные шаблоны')
    else if (formed === total) tell('success', 'Сканы сформированы', `Все ${total} шт.`)
    else tell('warning', 'Сканы частично сформированы', `${formed} из ${total} шт.`)
  })

const tellNothingToCheck = () => void tell('error', 'Ошибка!', 'Не выбраны протоколы для проверки')

/** The server looks at a protocol's signatures whenever its record is read. The list shows that at its next load. */
export const checkSign = (list: List) =>
  checking(async () => {
    const selected = list.selected()
    if (!selected.length) return tellNothingToCheck()
    const question = { title: 'Проверить наличие подписей?', text: `Всего ${selected.length} шт.` }
    if (!(await confirmed({ ...question, no: 'Отмена', outside: false }))) return
    // Signed protocols are skipped, so the notice may count fewer than the question did. `filter`
    // makes a new array, so `reverse` doesn't disturb the selection.
    const queue = selected.filter(({ has_prot }) => Number(has_prot) !== ScanState.signed).reverse()
    if (!queue.length) return tellNothingToCheck()

    const notice = progressNotice('Обработка данных')
    showCount(notice, 0, queue.length)
    let checked = 0
    for (const [place, { id }] of queue.entries()) {
      if (await succeeds(post(`${protocols}/info`, { id }), notice)) checked++
      showCount(notice, place + 1, queue.length)
    }
    setTimeout(notice.close, checkNoticeTime)
    // Only failures are reported; after a complete check the notice just closes.
    if (checked < queue.length)
      toast('warning', `Проверено ${checked} из ${queue.length}`, 'Проверка подписей')
  })
