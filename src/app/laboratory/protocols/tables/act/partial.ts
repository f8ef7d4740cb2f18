/*
 * Defines the act table that has one list of defects, four fixed results and two recommendation
 * boxes. A defect travels from the dialog through `typed`, which checks it, into `saveFinding`
 * inside `protocol.change`. The returned table connects the view with the functions that start,
 * compute, complete and follow the act. The boxes and the free text share `act.recomend`, where
 * box 1 is also the path given to `followingFindings`.
 */
import { html } from 'lit-html'
import { live } from 'lit-html/directives/live.js'
import type { Dialog } from '#lib/form/dialog/dialog.ts'
import { panel } from '#lib/page/panel.ts'
import { type Act, type Finding, followingFindings } from '../../document/act/act.ts'
import {
  completeAct,
  followCabinet,
  followFindings,
  removeFinding,
  saveFinding,
  suspendWithFindings,
} from '../../document/act/partial.ts'
import { keyOf } from '../../document/entries.ts'
import type { OpenProtocol } from '../../open-protocol.ts'
import type { RequirementLists } from '../requirements/lists.ts'
import { table } from '../table.ts'
import { contradictionsPanel } from './contradictions.ts'
import { type EntryDialog, openEntry } from './entry-dialog.ts'
import { checkReference, checkRow, checkText, findingFields, presetsOf, takeHint } from './finding-fields.ts'
import {
  actPane,
  changeRecomend,
  type EntryList,
  entriesPanel,
  findingColumns,
  type ResultRow,
  recommendationsText,
  resultsPanel,
} from './panels.ts'

/**
 * The order matters: the first text is result 1 in `act.res`, the last is result 4.
 */
const resultRows: ResultRow[] = [
  {
    text: 'Результаты технического контроля замененных узлов, механизмов и устройств безопасности лифта положительные',
  },
  {
    text: 'Результаты проверки функционирования (испытания) замененных узлов, механизмов и устройств безопасности лифта положительные',
  },
  {
    text: 'Результаты испытания изоляции электрических цепей и электрооборудования, визуального контроля и измерительного контроля заземления (зануления) оборудования лифта положительные',
  },
  {
    text: 'Функционирование лифта, в предусмотренных режимах, соответствует руководству (инструкции) по эксплуатации',
  },
]

/**
 * The keys are those under which the ticks are stored in `act.recomend`, next to its `txt`.
 */
const boxes = {
  1: 'Приостановить использование лифта по назначению до устранения нарушений, указанных в таблице 1 настоящего акта',
  2: 'Продлить эксплуатацию лифта в соответствии с НД',
}

/** The text is stored as one line. */
function typed(dialog: Dialog): Finding {
  // Each line break becomes one space, so two breaks in a row leave two spaces; inner runs of
  // blanks are not collapsed here.
  const text = dialog.text('text').replaceAll('\n', ' ').trim()
  const finding = {
    text,
    gost: dialog.text('gost').trim(),
    rid: dialog.text('badFact2'),
    val: dialog.text('badFact'),
  }
  // The checks get the trimmed values, so a text of blanks only arrives as an empty string. They
  // come before the return, so `save` reaches `protocol.change` only after all three have run.
  checkText(finding.text)
  checkReference(finding.gost)
  checkRow(finding.rid)
  return finding
}

export default (protocol: OpenProtocol, lists: RequirementLists) => {
  // Without `stored` the dialog is for a new finding, and `saveFinding` gets undefined in its
  // place. The hints and rows are read from `lists` at the moment of this call.
  const findingDialog = (stored?: Finding): Omit<EntryDialog, 'title'> => ({
    id: 'FormActPerv',
    hints: lists.hints,
    fields: findingFields(lists.rows),
    chosen(dialog, hint) {
      // No hint clears the text, so wording from an earlier choice does not stay behind.
      dialog.set('text', hint?.txt ?? '')
      takeHint(dialog, hint, lists.rows)
    },
    save(dialog) {
      const finding = typed(dialog)
      protocol.change((document) => saveFinding(document, finding, stored))
    },
  })

  const findings: EntryList<Finding> = {
    id: 'ProtActList',
    title: 'Выявленные дефекты',
    columns: findingColumns,
    none: 'Нарушений нет',
    add: {
      hint: 'Добавить дефект',
      async open() {
        // Has to come before `findingDialog()`, which would otherwise take the hints and rows as
        // they are before the lists have settled.
        await lists.settled()
        return openEntry(protocol, { ...findingDialog(), title: 'Новый выявленный дефект' })
      },
    },
    edit(finding) {
      // A function, not a value: the key is looked up in the current document at each call, as
      // entries may have changed while the dialog is open.
      const key = () => keyOf(protocol.document.act?.crit, finding)
      // A finding whose `rid` is empty or '0' has no row, so `opens` names the `badFact2` field;
      // with '12' it stays undefined.
      return openEntry(protocol, {
        ...findingDialog(finding),
        title: 'Изменить нарушение',
        presets: presetsOf(finding),
        opens: Number(finding.rid) ? undefined : 'badFact2',
        stored: { key, remove: () => protocol.change((document) => removeFinding(document, finding)) },
      })
    },
  }

  function box(act: Act, number: 1 | 2) {
    // The handler stores the opposite of the value drawn, not the state of the checkbox, so it
    // relies on a redraw after each change. A missing tick counts as false, and the first click
    // stores true.
    const isTicked = Boolean(act.recomend?.[number])
    return html`<label class="tick-line">
      <input type="checkbox" class="form-check-input" name="act_rec_${number}" .checked=${live(isTicked)}
        @change=${() => changeRecomend(protocol, act, { [number]: !isTicked })} />
      ${boxes[number]}
    </label>`
  }

  // Created here and not in `view`, so that its record of switches outlives a redraw.
  const results = resultsPanel(protocol)

  return table(protocol, {
    key: 'act',
    // A function, so that each fresh act is an object of its own.
    fresh: () => ({}),
    computed: followingFindings(() => 0, ['act', 'recomend', '1'], followFindings),
    start: () => protocol.adapt(suspendWithFindings),
    complete: (act) => completeAct(act, protocol.record),
    follows: ['wparams'],
    // Without an act there is nothing to follow, and `followCabinet` is not called.
    follow: ({ act }, now, before) => act && followCabinet(act, now, before),
    view: (act) =>
      actPane(
        [
          entriesPanel(findings, act.crit),
          panel('Рекомендации', box(act, 1), box(act, 2), recommendationsText(protocol, act)),
        ],
        [contradictionsPanel(protocol), results(act, resultRows)],
      ),
  })
}
