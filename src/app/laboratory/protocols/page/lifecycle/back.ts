/*
 * Takes a protocol back: one status down, to a reset status, or out of existence. The table
 * `backSteps` says where each status leads and who may go there. Both status changes first let
 * `saveFirst` finish, then ask, then send the request with the page blocked, and at the end
 * declare the page outdated instead of updating it. Deletion asks for a reason and leaves the page
 * if it can.
 */
import { html } from 'lit-html'
import { type Content, confirmed, tell } from '#lib/dialog/question.ts'
import * as field from '#lib/form/fields.ts'
import { goBack } from '#lib/page/header.ts'
import { post } from '#lib/server/request.ts'
import { isAdministrator, rxAccess } from '#lib/session/session.ts'
import { Status } from '../../../codes.ts'
import { type ProtocolRecord, protocols } from '../../record.ts'
import { prompt } from '../prompt.ts'
import type { ProtocolPage } from '../protocol-page.ts'
import { saveFirst } from './checks.ts'

interface BackStep {
  to: number
  name: string
  may(): boolean
  warning?(record: ProtocolRecord): Content
}

const hasBackRight = () => rxAccess(`${protocols}/edit`, 'stBack')

/**
 * A status without an entry, such as a new protocol's, has no way back: `mayStepBack` gives false
 * and `backStatus` does nothing.
 */
const backSteps: Record<number, BackStep | undefined> = {
  [Status.inWork]: { to: Status.draft, name: 'черновик', may: () => true },
  [Status.onApproval]: { to: Status.inWork, name: 'в работе', may: hasBackRight },
  [Status.approved]: {
    to: Status.onApproval,
    name: 'на утверждении',
    may: hasBackRight,
    // The text depends on whether a number is set, because stepping back keeps a number that
    // exists.
    warning: ({ prnum }) =>
      prnum
        ? html`Номер протокола останется зарезервированным.<br />Чтобы снять резерв - удалите номер протокола`
        : 'Протоколу будет присвоен новый уникальный номер!',
  },
  [Status.cancelled]: { to: Status.draft, name: 'черновик', may: isAdministrator },
}

export const mayStepBack = (status: number) => backSteps[status]?.may() ?? false

/**
 * Includes the new status and ends just before `onApproval`; a protocol awaiting approval has to
 * be stepped back before it can be deleted.
 */
export const mayDelete = (status: number) => status >= Status.new && status < Status.onApproval

export async function backStatus(page: ProtocolPage): Promise<void> {
  const { protocol } = page
  const { id, record, visit } = protocol
  const step = backSteps[record.status]
  // Saving comes before the question, so a refusal there ends the step before anything is asked or
  // changed.
  if (!step || !(await saveFirst(page))) return
  const title = `Вернуть статус протокола до "${step.name}"?`
  const question = { title, text: step.warning?.(record), yes: 'Вернуть', no: 'Отмена' }
  if (!(await visit.keep(confirmed(question)))) return
  const confirming = { visit, isChange: true, needsOk: true, refused: 'Статус не изменен' }
  await page.whileBlocked(post(`${protocols}/edit`, { id, BackStatus: step.to }, confirming))
  // The reply is not read; a different status changes what the whole page offers.
  protocol.outdated.tell()
}

/** The administrator's reset of the status. */
export async function isnull(page: ProtocolPage): Promise<void> {
  const { protocol } = page
  const { id, visit } = protocol
  if (!(await saveFirst(page))) return
  if (
    !(await visit.keep(confirmed({ title: 'Обнулить статус?', danger: true, no: 'Отмена', outside: false })))
  )
    return
  await page.whileBlocked(post(`${protocols}/isnull`, { id }, { visit, isChange: true }))
  protocol.outdated.tell()
}

/**
 * Counted after trimming, so spaces don't help: " ab " has two characters and is refused.
 */
const minReasonLength = 4

export async function deleteProtocol(page: ProtocolPage): Promise<void> {
  const { protocol } = page
  const { id, visit } = protocol
  const reply = await prompt(visit, {
    icon: 'warning',
    title: 'Удалить черновик протокола и отметить заявку как отмененную?',
    fields: [field.text('info', 'Причина отмены:')],
    yes: 'Удалить',
    danger: true,
    check: (form) =>
      form.text('info').trim().length < minReasonLength ? 'Укажите причину удаления протокола' : undefined,
    send: ({ info }) =>
      post(`${protocols}/delete`, { id, info }, { needsOk: true, refused: 'Протокол не удален' }),
  })
  if (!reply) return
  // With a single history entry there is nowhere to go back to, so the page stays and is declared
  // outdated. Otherwise the visit is ended before leaving.
  if (history.length > 1) {
    visit.end()
    goBack()
  } else protocol.outdated.tell()
  tell('success', 'Готово', 'Протокол удален')
}
