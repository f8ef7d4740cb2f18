import { html } from 'lit-html'
import { renderBlock } from '../../../../../lib/page/panel.ts'
import { demo } from '../../auto-fill.ts'
import { namedRows } from '../../document/assessment/act.ts'
import { addPresets, type Circumstances, resetMarks } from '../../document/assessment/presets.ts'
import { heldIn } from '../../document/requirements.ts'
import type { OpenProtocol } from '../../open-protocol.ts'
import { requirementTable } from '../requirements/requirement-table.ts'
import { table } from '../table.ts'
import { openItem } from './act/item-dialog.ts'
import type { RequirementsSource, Sources } from './sources.ts'

const no = 1

/** The requirements of one normative document. */
export default (protocol: OpenProtocol, sources: Sources, source: RequirementsSource) => {
  const { key, prm } = source
  const { document } = protocol
  const requirements = () => sources.documentOf(source)?.req ?? []

  const circumstances = (): Circumstances => ({
    lift: protocol.record,
    isSwitchedOff: prm !== undefined && Number(document.main?.[prm]) === no,
    isAutoFilled: demo('auto_controltab'),
    named: namedRows(document, key),
  })

  const addRows = () =>
    protocol.writeDefaults(() => addPresets(document[key]!, requirements(), circumstances()))

  async function reNew(): Promise<void> {
    await sources.load()
    protocol.change(() => resetMarks(document[key]!, requirements(), circumstances()))
  }

  /** The mark stands only when an item is saved for it. */
  async function failed(id: number, before: number): Promise<void> {
    const count = () => namedRows(document, key).filter((row) => row === id).length
    const had = count()
    await openItem(protocol, sources, { preset: { tab: key }, focus: id })
    if (count() === had) protocol.change(() => Object.assign(document[key]!, { [id]: before }))
  }

  const rows = requirementTable(protocol, {
    key,
    tab: key,
    source: {
      get rows() {
        return heldIn(document[key], requirements())
      },
      get state() {
        return sources.stateOf(source)
      },
    },
    retry: () => sources.load(),
    failed,
  })

  const reNewButton = html`<button type="button" class="btn btn-sm btn-secondary float-end"
    title="Вернуть отметки по умолчанию" aria-label="Вернуть отметки по умолчанию" @click=${reNew}>
    <i class="fas fa-arrows-rotate" aria-hidden="true"></i>
  </button>`

  sources.loaded.on(addRows, protocol.visit)

  return table(protocol, {
    key,
    fresh: () => ({}),
    start(marks) {
      addPresets(marks, requirements(), circumstances())
      sources.load()
    },
    view: (marks) => html`${renderBlock(demo('auto_controltab') && reNewButton)}${rows(marks)}`,
    onChange(_, upd, before) {
      const isOtherDocument = sources.ndID(source) !== sources.ndID(source, before)
      if (isOtherDocument && 'maindrive' in upd) protocol.change(() => Object.assign(document, { [key]: {} }))
      if (isOtherDocument) addRows()
      if ('maindrive' in upd) return reNew()
      if (isOtherDocument) return sources.load()
    },
  })
}
