import { handlerNamed } from '../lib/registry.ts'
import { openLinkFunc } from '../lib/routes.ts'
import type { Parameters } from '../lib/visit.ts'

interface Message {
  func?: string
  params?: Parameters
}

/** Other windows and programs of the same origin may ask this one to take up a dispatcher's request. */
export function followOtherWindows(): void {
  new BroadcastChannel('korvim-data').addEventListener('message', ({ data }: MessageEvent<Message>) => {
    if (data?.func !== 'addDispRequest') return
    openLinkFunc('maintenance/dispatcher', data.params, () =>
      handlerNamed('MaintenanceMod.dispatcher.requests.add')?.(),
    )
  })
}
