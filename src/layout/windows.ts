import { type CallerDetails, moduleActions } from './module-actions.ts'

interface Message {
  func?: string
  params?: CallerDetails
}

/** Other windows and programs of the same origin may ask this one to take up a dispatcher's request. */
export function followOtherWindows(): void {
  const channel = new BroadcastChannel('korvim-data')
  channel.addEventListener('message', ({ data }: MessageEvent<Message>) => {
    if (data?.func === 'addDispRequest') moduleActions.addDispRequest?.(data.params ?? {})
  })
}
