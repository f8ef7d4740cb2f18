/*
 * Builds the table of marks for the requirements of one normative document. Marks are preset from
 * the lift's record and from a main parameter that may switch the table off, and they are worked
 * out again when the record changes. `requirementTable` draws the rows and calls `failed`, which
 * ties a mark to an item of the act. The presets need the requirements, so these have to be loaded
 * through `sources` first.
 */
import { html } from 'lit-html'
import { renderBlock } from '#lib/page/panel.ts'
import { demo } from '../../auto-fill.ts'
import { namedRows } from '../../document/assessment/act.ts'
import { addPresets, type Circumstances, resetMarks } from '../../document/assessment/presets.ts'
import type { TestDocument } from '../../document/document.ts'
import { mainvals } from '../../document/main-parameters.ts'
import type { OpenProtocol } from '../../open-protocol.ts'
import type { ProtocolRecord } from '../../record.ts'
import { requirementTable } from '../requirements/requirement-table.ts'
import { table } from '../table.ts'
import { openItem } from './act/item-dialog.ts'
import type { RequirementsSource, Sources } from './sources.ts'

const no = 1

/** The requirements of one normative document. */
export default (protocol: OpenProtocol, sources: Sources, source: RequirementsSource) => {
  const { key, prm } = source
  const { document } = protocol
  const list = sources.listOf(source)
  const requirements = (record = protocol.record) => sources.documentOf(source, record)?.req ?? []

  // The document and record are parameters because `follow` passes those it is given, while other
  // callers use the current ones. With `prm` set to `fire`, a stored `main.fire` of '1' counts as
  // switched off; without `prm` that is never so.
  const circumstances = (of: TestDocument, lift: ProtocolRecord): Circumstances => ({
    lift,
    isSwitchedOff: prm !== undefined && Number(of.main?.[prm]) === no,
    isAutoFilled: demo('auto_controltab'),
  })

  async function reNew(): Promise<void> {
    await sources.load()
    // The requirements are read after the load, since the reset works from that list.
    protocol.change(() =>
      resetMarks(protocol.blockOf(key), requirements(), circumstances(document, protocol.record)),
    )
  }

  /** The mark is kept only if an item is saved for it. */
  async function failed(id: number, before: number | null | undefined): Promise<void> {
    const count = () => namedRows(document, key).filter((row) => row === id).length
    const had = count()
    await openItem(protocol, sources, { preset: { tab: key }, focus: id })
    // The number of items for this row is compared before and after the dialog. If it went from 1
    // to 2, the mark stays; if it is still 1, the earlier mark returns.
    if (count() !== had) return
    const marks = protocol.blockOf(key)
    // A row that had no mark loses its key again, while an earlier null is put back as null.
    protocol.change(() => (before === undefined ? delete marks[id] : Object.assign(marks, { [id]: before })))
  }

  const reNewButton = html`<button type="button" class="btn btn-sm btn-secondary float-end"
    title="Вернуть отметки по умолчанию" aria-label="Вернуть отметки по умолчанию" @click=${reNew}>
    <i class="fas fa-arrows-rotate" aria-hidden="true"></i>
  </button>`

  const rows = requirementTable(protocol, { key, tab: key, source: list, requirements, failed })

  return table(protocol, {
    key,
    fresh: () => ({}),
    source: list,
    layout: prm && (({ main }) => mainvals[prm]?.[Number(main?.[prm])]),
    rowName: (row) => sources.titleOf(key, Number(row)),
    complete: (marks) => addPresets(marks, requirements(), circumstances(document, protocol.record)),
    follows: ['maindrive'],
    follow(of, now, before) {
      const [rows, lift] = [requirements(now), circumstances(of, now)]
      // An empty list of requirements leaves the marks alone.
      if (!rows.length) return
      // Marks are keyed by requirement ids of one normative document, so a change of document
      // empties the block. `marks` has to be read after this, or it would still be the old block.
      if (sources.ndID(source, now) !== sources.ndID(source, before)) Object.assign(of, { [key]: {} })
      const marks = of[key] ?? {}
      resetMarks(marks, rows, lift)
      addPresets(marks, rows, lift)
    },
    view: (marks) => html`${renderBlock(demo('auto_controltab') && reNewButton)}${rows(marks)}`,
  })
}
