/*
 * Holds what both kinds of acts share: the panel that lists items, the text box bound to a field
 * of the act, and the table definition around a given view. Items are added and edited through
 * `openItem`, while typed text goes straight into the act through `changeTxt`. The table also
 * completes the result texts whenever the user arrives at the tab of the act.
 */
import { html, nothing, type TemplateResult } from 'lit-html'
import { live } from 'lit-html/directives/live.js'
import { isAdministrator } from '#lib/session/session.ts'
import { type ActItem, type AssessmentAct, actOf, completeAct } from '../../../document/assessment/act.ts'
import { followingItems } from '../../../document/assessment/items.ts'
import { completeResults } from '../../../document/assessment/result-texts.ts'
import { keyed } from '../../../document/entries.ts'
import { actTab } from '../../../kinds/kind.ts'
import type { OpenProtocol } from '../../../open-protocol.ts'
import { entriesPanel, findingColumns } from '../../act/panels.ts'
import { table } from '../../table.ts'
import type { Sources } from '../sources.ts'
import { linksOf, openItem } from './item-dialog.ts'
import '../assessment.css'

interface ItemList {
  id: string
  title: string
  holds(item: ActItem): boolean
  /**
   * When false, only the first of the finding columns is shown.
   */
  hasReferences?: boolean
}

/** Those items of an act that one of its lists holds. */
export function itemsPanel(protocol: OpenProtocol, sources: Sources, act: AssessmentAct, list: ItemList) {
  const { id, title, holds, hasReferences = true } = list
  // The items get their keys before the filter, so a row keeps the key it has in the whole act,
  // not its place in this list.
  return entriesPanel<ActItem>(
    {
      id,
      title,
      columns: hasReferences ? findingColumns : findingColumns.slice(0, 1),
      none: 'Нарушений нет',
      add: { hint: 'Добавить запись', open: () => openItem(protocol, sources) },
      // Passes the item itself; the dialog looks up its current key in the act.
      edit: (stored) => openItem(protocol, sources, { stored }),
      flag: ({ val }) => isAdministrator() && !(Number(val) > 0) && 'Этого текста нет в шаблоне',
      rowId: (key, { tn }) => `act-${key}-${tn ?? ''}`,
    },
    Object.fromEntries(keyed(act.items).filter(([, item]) => holds(item))),
  )
}

/**
 * Leaves out the fields that are not typed as text, so that `changeTxt` can't overwrite them with
 * a string.
 */
export type TextKey = Exclude<keyof AssessmentAct, 'items' | 'res' | 'res_assessment'>

/** Returns the handler that stores what is typed into a field of the act. */
export const changeTxt =
  (protocol: OpenProtocol, key: TextKey) =>
  ({ target }: { target: HTMLInputElement | HTMLTextAreaElement }) =>
    protocol.change((document) => Object.assign(actOf(document), { [key]: target.value }))

interface TextBox {
  key: TextKey
  label: string
  /**
   * Only the name of the textarea; the text is still stored under `key`. So `res_dop` appears as
   * 'act_res_dop'.
   */
  name?: string
  placeholder?: string
}

export function textBox(
  protocol: OpenProtocol,
  act: AssessmentAct,
  { key, label, name = key, placeholder }: TextBox,
) {
  // A value that is missing or not a string shows as an empty box.
  const text = act[key]
  return html`<textarea class="form-control" name=${name} rows="3" aria-label=${label} placeholder=${placeholder ?? nothing}
    .value=${live(typeof text === 'string' ? text : '')} @input=${changeTxt(protocol, key)}></textarea>`
}

/** The table that both kinds of acts have in common; only their views differ. */
export function actTable(
  protocol: OpenProtocol,
  sources: Sources,
  view: (act: AssessmentAct) => TemplateResult,
) {
  const { document } = protocol
  const complete = () => completeResults(document, protocol.record)
  let tab = protocol.tab
  return table(protocol, {
    key: 'act',
    fresh: () => ({}),
    computed: followingItems(() => linksOf(protocol, sources)),
    complete(act) {
      completeAct(act)
      complete()
    },
    // These five fields keep the values of this act, even when they are undefined. Everything
    // else, the items included, comes from the copied act.
    copied: ({ NumAct, DateAct, res_assessment, res_extend, res_visual }: AssessmentAct, source) =>
      Object.assign(source, { NumAct, DateAct, res_assessment, res_extend, res_visual }),
    start: () =>
      protocol.changed.on(() => {
        // The event fires for other changes too, so the tab last seen tells whether the user has
        // just arrived. It is updated before `adapt`, so a change signalled from there doesn't
        // count as another arrival.
        const isOpened = protocol.tab !== tab && protocol.tab === actTab.id
        tab = protocol.tab
        if (isOpened) protocol.adapt(complete)
      }, protocol.visit),
    view,
  })
}
