/*
 * Signs or removes the selected drafts in the registry, one after another. Both commands are made
 * by `draftsCommand` from their texts, a request and the name of the action that records the
 * result on our server. For each draft the registry is asked first, then the row leaves the list,
 * and only then is our server told. Both share one guard.
 */
import { progressNotice } from '#lib/dialog/notice.ts'
import { confirmed } from '#lib/dialog/question.ts'
import type { ListFace } from '#lib/grid/screen.ts'
import { post } from '#lib/server/request.ts'
import type { Draft } from '../../shared/drafts.ts'
import { FSASync } from '../connection/client.ts'
import {
  afterRegistry,
  ItemFailure,
  relayRuns,
  runThrough,
  serverPath,
  showCount,
  tellNoneSelected,
  tellOutcome,
  unlessAnswered,
} from '../run.ts'

interface DraftsCommand {
  question: string
  /** It can't be undone. */
  danger?: boolean
  progress: string
  /** Asks the registry; resolves with whether it did it. */
  change(url: string): Promise<unknown>
  /**
   * Told when the registry replied but `change` resolved with a falsy value.
   */
  refused: string
  /**
   * Told when it is unknown whether the registry made the change.
   */
  unanswered: string
  /** The action that records the change on our server, and the message when that fails. */
  record: string
  notRecorded: string
  success: string
  counted: string
}

/** Sending and removing never run at the same time. */
const alone = relayRuns()

/**
 * The outer call fixes the command; the function it returns is the button's action and gets the
 * list.
 */
const draftsCommand = (command: DraftsCommand) => (list: ListFace<Draft>) =>
  alone(async (signedIn) => {
    const drafts = list.selected()
    if (!drafts.length) return tellNoneSelected()
    const title = `${command.question} (${drafts.length} шт.)`
    if (!(await confirmed({ title, danger: command.danger, visit: signedIn }))) return
    const notice = progressNotice(command.progress, { icon: 'fas fa-download' })
    const outcome = await runThrough(signedIn, {
      items: drafts,
      name: ({ prnum }) => `Протокол № ${prnum}`,
      progress: (handled) => showCount(notice, handled, drafts.length, handled + 1),
      async each({ id }) {
        const change = command.change(`api/v1/rpi/common/protocols/${id}`)
        // An empty result counts as a refusal and ends this draft here, so it stays in the list
        // and nothing is recorded on our server.
        if (!(await unlessAnswered(change, command.unanswered))) throw new ItemFailure(command.refused)
        // Goes before the record on our server: the registry has already made the change, so the
        // draft must not be offered again even if the record fails.
        list.remove([id])
        await afterRegistry(
          post(`${serverPath}/${command.record}`, { id }, { isChange: true }),
          command.notRecorded,
        )
      },
    })
    // With 5 drafts and 2 failures the notice ends as 3 of 5.
    if (outcome.failures.size) notice.fail(`Готово ${outcome.done} из ${outcome.total}.`)
    tellOutcome(outcome, { success: [command.success], counted: command.counted })
  })

export const sendDrafts = draftsCommand({
  question: 'Подписываем выбранные черновики во ФГИС?',
  progress: 'Подписание черновиков',
  // The date of sending is the proof that the draft was published; a reply without it is treated
  // as a refusal.
  change: async (url) => (await FSASync.send<{ sendDate?: string }>({ url: `${url}/send` }))?.sendDate,
  refused: 'ФГИС не приняла черновик',
  unanswered: 'публикация могла состояться. Обновите список черновиков',
  record: 'waspublick',
  notRecorded: 'опубликован во ФГИС, но на сервере это не записано',
  success: 'Черновики отправлены',
  counted: 'Отправлено черновиков: ',
})

export const removeDrafts = draftsCommand({
  question: 'Удалить выбранные черновики из ФГИС?',
  danger: true,
  progress: 'Удаление черновиков',
  // Here the proof is `ok`. The url is that of the draft itself, without a suffix.
  change: async (url) =>
    (await FSASync.send<{ ok?: boolean }>({ type: 'delete', url, data: { type: 'delete' } }))?.ok,
  refused: 'ФГИС не удалила черновик',
  unanswered: 'удаление могло состояться. Обновите список черновиков',
  record: 'wasremove',
  notRecorded: 'удалён из ФГИС, но на сервере это не записано',
  success: 'Черновики удалены',
  counted: 'Удалено черновиков: ',
})
