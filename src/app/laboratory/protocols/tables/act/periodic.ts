/*
 * Defines the act table that has violations, defects, notes and recommendations on one side, and
 * contradictions and results on the other. The two finding lists get their dialogs from `openAct`,
 * each bound to its own list, while notes live in the document and not in the act. The standard of
 * the record chooses the result rows. Changes reach the act through the dialogs and the results
 * panel; the hooks of the returned table compute the conclusion, complete the act and follow the
 * drive.
 */
import { panel } from '#lib/page/panel.ts'
import { Standard } from '../../../codes.ts'
import { type Finding, followingFindings, type Note } from '../../document/act/act.ts'
import { completeAct, concludeSafety, type FindingList, followDrive } from '../../document/act/periodic.ts'
import type { OpenProtocol } from '../../open-protocol.ts'
import type { RequirementLists } from '../requirements/lists.ts'
import { table } from '../table.ts'
import { contradictionsPanel } from './contradictions.ts'
import {
  actPane,
  addButton,
  type EntryList,
  entriesPanel,
  findingColumns,
  type ResultRow,
  recommendationsText,
  resultsPanel,
} from './panels.ts'
import { isOwnText, openAct } from './periodic-finding.ts'
import { openNote, recommendations } from './periodic-notes.ts'

/**
 * The place in a list, from 1, is the key of the stored result, so the same number means different
 * texts under the two standards. `partner` uses these numbers too: in the first list, rows 6 and 7
 * name each other, so moving either means changing both. The statement is row 8 there and row 1 in
 * the second list.
 */
const resultRows: Record<number, ResultRow[]> = {
  [Standard.gost53780]: [
    { text: 'Требования к безопасной эксплуатации лифта в период назначенного срока службы' },
    { text: 'Результаты технического контроля оборудования лифта и установки оборудования лифта' },
    { text: 'Функционирование лифта соответствует руководству по эксплуатации изготовителя' },
    { text: 'Устройства безопасности лифта функционируют в соответствии с установленными требованиями' },
    {
      text: 'Изоляция электрических цепей и электрооборудования, визуального контроля и измерительного контроля заземления оборудования лифта',
    },
    {
      text: 'Сцепление тяговых элементов с канатоведущим шкивом (барабаном трения) и испытания тормозной системы на лифте с электрическим приводом',
      partner: 7,
    },
    {
      text: 'Результат испытания герметичности гидроцилиндра и трубопровода на лифте с гидравлическим приводом',
      partner: 6,
    },
    {
      text: 'Выявленные при техническом освидетельствовании дефекты, неисправности, несоответствия, приведены в таблицах 1 и 2 настоящего акта',
      isStatement: true,
    },
  ],
  [Standard.gost33984]: [
    {
      text: 'Выявленные   при  техническом  контроле,  испытаниях, проверке функционирования  лифта  и устройств безопасности лифта дефекты приведены в таблицах 1 и 2 настоящего акта',
      isStatement: true,
    },
    {
      text: 'Результаты  испытания  (измерений) изоляции электрических цепей и электрооборудования,   визуального  контроля  и  измерительного  контроля заземления (зануления) оборудования лифта положительные',
    },
    {
      text: 'Результаты  испытания сцепления тяговых элементов с канатоведущим шкивом  (барабаном  трения)  и  испытания  тормозной  системы  на лифте с электрическим приводом положительные',
    },
    {
      text: 'Результат испытания герметичности гидроцилиндра и трубопровода на лифте с гидравлическим приводом положительный',
    },
  ],
}

export default (protocol: OpenProtocol, lists: RequirementLists) => {
  // Gives both lists the parts that differ only by `list`. `dialogs.new` and `dialogs.edit` can be
  // passed on without their object because they use the closure and not `this`.
  function findings(list: FindingList, hint: string) {
    const dialogs = openAct(protocol, lists, list)
    return {
      none: 'Нарушений нет',
      add: { hint, open: dialogs.new },
      edit: dialogs.edit,
      // For users who are not administrators this is false, so nothing is highlighted. For an
      // administrator, a finding with `val` 0 or none is marked and one with `val` 57 is not.
      flag: (finding: Finding) => isOwnText(finding) && 'Этого текста нет в шаблоне',
    }
  }

  // The spread supplies `none`, `add`, `edit` and `flag`, which complete the `EntryList`.
  const violations: EntryList<Finding> = {
    id: 'ProtActCrit',
    title: 'Недопустимые нарушения',
    columns: findingColumns,
    ...findings('crit', 'Добавить нарушение'),
  }

  // Only findings of the `def` list are stored with `fixdays`, hence the extra column here alone.
  const defects: EntryList<Finding> = {
    id: 'ProtActDef',
    title: 'Выявленные дефекты',
    columns: [...findingColumns, { heading: 'Дней', text: ({ fixdays }) => fixdays, look: 'entry-days' }],
    ...findings('def', 'Добавить дефект'),
  }

  // Has no `flag`, so notes are never highlighted. One function opens both dialogs: without a note
  // it adds, with one it edits.
  const notes: EntryList<Note> = {
    id: 'ProtActNotes',
    title: 'Заметки',
    columns: [{ heading: 'Заметка', text: ({ text }) => text, look: 'entry-text' }],
    none: '-- отсутствуют --',
    add: { hint: 'Добавить заметку в акт', open: () => openNote(protocol, lists) },
    edit: (note) => openNote(protocol, lists, note),
  }

  // One panel for the life of the table, since the switches it remembers would be lost if `view`
  // created it.
  const results = resultsPanel(protocol)

  // `computed` names the path `act.res.1`, the same value that row 1 of the results shows. Each
  // finding is matched to an item by `lists.visualItemOf`.
  return table(protocol, {
    key: 'act',
    fresh: () => ({}),
    computed: followingFindings(
      (finding) => lists.visualItemOf(finding),
      ['act', 'res', '1'],
      concludeSafety,
    ),
    complete: (act) => completeAct(protocol.document, act, protocol.record),
    follows: ['maindrive'],
    // `followDrive` gets the results object itself, so it is skipped while no result has been
    // stored.
    follow: ({ act }, now) => act?.res && followDrive(act.res, now),
    // The notes are read from the document at each draw, the other entries from the act. A
    // standard without a list of its own gives an empty results table instead of an error.
    view: (act) =>
      actPane(
        [
          entriesPanel(violations, act.crit),
          entriesPanel(defects, act.def),
          entriesPanel(notes, protocol.document.zmt),
          panel(
            {
              title: 'Рекомендации',
              actions: addButton('Добавить рекомендацию', () => recommendations(protocol, lists, act)),
            },
            recommendationsText(protocol, act),
          ),
        ],
        [contradictionsPanel(protocol), results(act, resultRows[protocol.record.gost] ?? [])],
      ),
  })
}
