/*
 * Opens the dialogs that add, edit and remove findings in one of the two lists of an act, and lets
 * an administrator send a typed text to the server as a new hint. `openAct` binds the protocol and
 * the list; its `new` and `edit` share the fields of `common` and the checks of `typed`. A normal
 * save changes only the document through `protocol.change`. The template button goes further: it
 * adds the hint on the server, puts its id into the finding, replaces the finding and then saves
 * the protocol.
 */
import { html } from 'lit-html'
import { data, isOn } from '#lib/data/settings.ts'
import { blockUI } from '#lib/dialog/overlay.ts'
import { tell } from '#lib/dialog/question.ts'
import type { Dialog } from '#lib/form/dialog/dialog.ts'
import * as field from '#lib/form/fields.ts'
import { post, RequestFailure } from '#lib/server/request.ts'
import { isAdministrator } from '#lib/session/session.ts'
import type { Finding } from '../../document/act/act.ts'
import { addFinding, type FindingList, removeFinding, replaceFinding } from '../../document/act/periodic.ts'
import { keyOf } from '../../document/entries.ts'
import { Criticality, type Hint } from '../../document/requirements.ts'
import type { OpenProtocol } from '../../open-protocol.ts'
import { protocols } from '../../record.ts'
import type { RequirementLists } from '../requirements/lists.ts'
import { closeAfter, type EntryDialog, openEntry, refuseIf } from './entry-dialog.ts'
import { checkReference, checkRow, checkText, findingFields, presetsOf, takeHint } from './finding-fields.ts'
import { endHelper } from './placeholders.ts'
import { normalised, storedDays } from './texts.ts'

const titles = {
  def: { add: 'Новый выявленный дефект', edit: 'Изменить выявленный дефект' },
  crit: { add: 'Новое недопустимое нарушение', edit: 'Изменить недопустимое нарушение' },
}

/**
 * Serves both as the field's first value and as the fallback when a chosen hint has no days.
 */
const defaultDays = 10
const daysField = field.number('fixdays', 'Дней на устранение:', { width: 4, value: defaultDays })

/** An administrator may add such a text to the normative document. */
export const isOwnText = ({ val }: Finding) => isAdministrator() && !(Number(val) > 0)

/** The dialogs of one list of a periodic inspection's act. */
export function openAct(protocol: OpenProtocol, lists: RequirementLists, list: FindingList) {
  // Row 0 stands for no requirement and keeps all hints of this criticality; with row 12 only
  // hints whose `rid` is 12 remain. The hints are filtered at the moment of the call, so the lists
  // have to be settled before.
  const common = (row = 0): Omit<EntryDialog, 'title' | 'save'> => ({
    id: 'FormActPerv',
    hints: lists.hintsOf(Criticality[list]).filter(({ rid }) => !row || Number(rid) === row),
    fields: [...findingFields(lists.rows), ...(list === 'def' ? [daysField] : [])],
    // A hint with 30 days sets 30; one with 0 or none sets 10. The promise of `endHelper` is
    // returned, so the caller can wait until the placeholders are filled.
    chosen(dialog, hint) {
      takeHint(dialog, hint, lists.rows, row)
      dialog.set('fixdays', Number(hint?.days) || defaultDays)
      return endHelper(dialog, 'text', hint?.txt ?? '')
    },
  })

  function typed(dialog: Dialog): Finding {
    const { prot_null_dayoff, prot_without_tab2 } = data.sets.laboratory ?? {}
    const [text, gost] = [normalised(dialog.text('text')), normalised(dialog.text('gost'))]
    // '15' stays the text '15'. '0' or an empty field becomes the number 0 when the setting allows
    // it and undefined otherwise.
    const fixdays = storedDays(dialog.text('fixdays'), isOn(prot_null_dayoff))
    const rid = Number(dialog.text('badFact2'))
    checkText(text)
    checkReference(gost)
    // Compares with undefined and not for a falsy value, because an allowed 0 has to pass.
    refuseIf('fixdays', list === 'def' && fixdays === undefined && 'Не указано количество дней на устранение')
    if (!isOn(prot_without_tab2)) checkRow(rid)
    // Spreading false adds nothing, so a finding of the `crit` list gets no `fixdays` key at all.
    // `rid` and `val` are stored as numbers.
    return { text, gost, ...(list === 'def' && { fixdays }), rid, val: Number(dialog.text('badFact')) }
  }

  /** What was typed is saved with it. After a failed save the same text is not added a second time. */
  async function addToTemplate(
    dialog: Dialog,
    replace: (finding: Finding) => void,
    stopIfReplaced: () => void,
  ): Promise<void> {
    // Called on both sides of the request, because the document can change while the server is
    // answering.
    stopIfReplaced()
    const finding = typed(dialog)
    // A value here means that the text already belongs to a hint. If the server answers with id
    // 57, `badFact` is set to 57 at once; when the later save fails and the button is pressed
    // again, `typed` returns 57 and no second hint is sent.
    if (!finding.val) {
      const hint = await addHint(finding)
      dialog.set('badFact', hint.id, hint.title)
      // The finding was read before the id existed, so it is completed by hand.
      finding.val = Number(hint.id)
      tell('success', 'Добавлено')
    }
    stopIfReplaced()
    replace(finding)
    // Saves through `saveAfterAdding`, which posts the data to its own address for this case.
    await protocol.saving.savedata(false, (pdata) => saveAfterAdding(protocol, pdata))
  }

  async function addHint({ text, gost, rid }: Finding): Promise<Hint> {
    const { nid } = lists
    refuseIf('text', !nid && 'Нормативный документ протокола неизвестен: текст некуда добавить')
    const fields = { title: text, txt: text, nlink: gost, crit: Criticality[list], rid }
    const refused = 'Сервер не добавил текст в шаблон.'
    const options = { visit: protocol.visit, refused, isChange: true }
    const reply = await post('laboratory/nd/non/add', { nid, ...fields }, options)
    // A reply without an id counts as a failure. Throwing here keeps the hint out of `lists.hints`
    // and leaves `badFact` as it was, so the next attempt asks the server again.
    if (!reply.ok || !reply.id) throw new RequestFailure(200, '', { mess: refused })
    const hint = { id: reply.id, ...fields }
    // The shared list has to know the new hint before `replaceFinding` receives that list.
    lists.hints.push(hint)
    return hint
  }

  return {
    /** With a requirement, only its hints are offered. */
    async new(row?: number) {
      await lists.settled()
      return openEntry(protocol, {
        ...common(row),
        title: titles[list].add,
        presets: { badFact2: row ?? 0 },
        save(dialog) {
          const finding = typed(dialog)
          protocol.change((document) => addFinding(document, list, finding, lists.hints))
        },
      })
    },

    edit(finding: Finding) {
      // Follows the entry as it is replaced. The template button can replace the finding and then
      // fail to save with the dialog still open; a later `key()` must look for the new object, as
      // the old one has left the list.
      let stored = finding
      const key = () => keyOf(protocol.document.act?.[list], stored)
      function replace(now: Finding) {
        // The entry must still be in the list at this point, since `!` checks nothing at run time.
        protocol.change((document) => replaceFinding(document, list, key()!, now, lists.hints))
        stored = now
      }
      const remove = () => protocol.change((document) => removeFinding(document, list, key()!, lists.hints))
      return openEntry(protocol, {
        ...common(),
        title: titles[list].edit,
        presets: presetsOf(finding),
        opens: Number(finding.rid) ? undefined : 'badFact2',
        stored: { key, remove },
        buttons: isOwnText(finding)
          ? (dialog, stopIfReplaced) =>
              templateButton(dialog, () => addToTemplate(dialog, replace, stopIfReplaced))
          : undefined,
        save: (dialog) => replace(typed(dialog)),
      })
    },
  }
}

async function saveAfterAdding({ id, visit }: OpenProtocol, pdata: string): Promise<void> {
  const refused = 'Сервер не подтвердил запись.'
  await post(`${protocols}/editactafteradd`, { id, pdata }, { visit, refused })
}

function templateButton(dialog: Dialog, add: () => Promise<void>) {
  let isRunning = false
  async function run() {
    // A second click during a run does nothing, so one text is not posted twice at once.
    if (isRunning) return
    isRunning = true
    const unblock = blockUI(dialog.element)
    // `finally` unlocks the dialog after success and failure alike, so a failed attempt can be
    // repeated, and still passes the failure on to `closeAfter`.
    await closeAfter(dialog, () =>
      add().finally(() => {
        isRunning = false
        unblock()
      }),
    )
  }
  return html`<button type="button" class="btn btn-secondary" title="Добавить новый вариант в шаблон" @click=${run}>В шаблон</button>`
}
