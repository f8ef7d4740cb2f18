import { signal } from '#lib/signal.ts'

/** `connecting` lasts until the program has a session with the registry, also while a key is awaited. */
type Phase = 'idle' | 'connecting' | 'connected' | 'failed'

let phase: Phase = 'idle'

/** The connection with the registry through the program; the header icon and the controls are drawn from it. */
export const registry = {
  phase: () => phase,
  isConnected: () => phase === 'connected',
  changed: signal(),
}

export function enterPhase(next: Phase): void {
  if (next === phase) return
  phase = next
  registry.changed.tell()
}
