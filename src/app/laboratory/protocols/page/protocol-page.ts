import { blockUI } from '#lib/dialog/overlay.ts'
import { rememberedTab } from '#lib/page/tabs.ts'
import { routeChange } from '#lib/routes.ts'
import { hasEdits, holds } from '#lib/unsaved.ts'
import { Status } from '../../codes.ts'
import { loadmodule } from '../kinds/engine.ts'
import type { OpenProtocol } from '../open-protocol.ts'
import { followSignatures } from './panels/signatures.ts'

/** What the page keeps about an open protocol besides its data. */
export class ProtocolPage {
  readonly protocol: OpenProtocol
  readonly element: HTMLElement
  /** Header fields that are shown although the kind hides them, because a check has named them. */
  readonly revealed = new Set<string>()
  /** Header fields for which the server has refused a step. */
  readonly refused = new Set<string>()
  /** A change of the status is under way. */
  isStepping = false
  isKindLoading = false
  #kindLoaded: Promise<void> | undefined

  constructor(protocol: OpenProtocol, element: HTMLElement) {
    this.protocol = protocol
    this.element = element
    protocol.tab = rememberedTab() ?? protocol.tab
    holds(protocol.visit, () => protocol.saving.isUnsaved)
    protocol.isLeft = () => !element.isConnected || (protocol.saving.isUnsaved && !hasEdits(protocol.visit))
    // Saves what is unsaved, after the lock screen or once the browser is online again.
    routeChange.shown.on(() => protocol.saving.waschange(), protocol.visit)
    protocol.visit.on(window, 'online', () => protocol.saving.waschange())
    followSignatures(protocol)
    this.loadKind()
  }

  /** Blocks the page: what is typed during a change of the status would be neither checked nor saved with it. */
  whileBlocked<T>(work: Promise<T>): Promise<T> {
    return work.finally(blockUI(this.element))
  }

  /** Loads the kind with its tables, once; a new protocol has none. */
  async loadKind(): Promise<void> {
    if (this.protocol.record.status === Status.new) return
    this.#kindLoaded ??= this.#load()
    await this.#kindLoaded
  }

  async #load(): Promise<void> {
    this.isKindLoading = true
    const { protocol } = this
    const before = protocol.record
    try {
      protocol.kind = await loadmodule(protocol)
      // The header may have been changed meanwhile.
      protocol.kind?.onChange(before, true)
    } finally {
      this.isKindLoading = false
      protocol.redraw()
    }
  }
}
