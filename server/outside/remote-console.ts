/*
 * Publishes the support agent's script path and channel prefix, with a SHA-384 digest computed
 * from the script's current text.
 */
import { createHash } from 'node:crypto'
import type { OutsidePiece } from './pieces.ts'
import { scriptNamed } from './scripts.ts'

export const remoteConsole: OutsidePiece = {
  names: () => ({
    supportAgent: '/outside/agent.js',
    supportAgentDigest: `sha384-${createHash('sha384').update(scriptNamed('agent.js')).digest('base64')}`,
    supportChannel: 'korvim-',
  }),
}
