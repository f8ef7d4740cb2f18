/*
 * Keeps track of who has signed an approved protocol. The table `signers` ties the server's key
 * for a signer to two fields of the record: the one with the user's id and the one with the state
 * of the signature. The display, the question whether the current user still has to sign, and the
 * server's pushed messages all go through that table, so a new signer has to be entered there.
 */
import { whenPushed } from '#lib/server/push/push.ts'
import { session } from '#lib/session/session.ts'
import { Status } from '../../../codes.ts'
import type { OpenProtocol } from '../../open-protocol.ts'
import type { ProtocolRecord } from '../../record.ts'

const State = { awaited: 0, signed: 1, beingChecked: 2, failed: 3 } as const

/** Who signs, by the key under which the server names the signer's line. */
const signers = {
  Checked_1: { user: 'sip', state: 'signs1' },
  Checked_2: { user: 'sip2', state: 'signs2' },
  Approved: { user: 'psucc', state: 'signps' },
} as const

export type Signer = keyof typeof signers

/**
 * `hasOwn` keeps out inherited names: 'toString' is not a signer.
 */
const isSigner = (key: unknown): key is Signer => Object.hasOwn(signers, String(key))

const awaited = 'fa-clock text-secondary'

/** The state of a signature; undefined for a signer whom the protocol doesn't have. */
export function signatureOf(
  record: ProtocolRecord,
  signer: Signer,
): { icon: string; hint: string } | undefined {
  const { user, state } = signers[signer]
  // Without a user's id, a signature is expected only when `cert_status` is above 0, and not from
  // the second tester, whom a protocol may do without.
  if (!Number(record[user])) {
    const isExpected = Number(record.cert_status) > 0 && signer !== 'Checked_2'
    return isExpected ? { icon: awaited, hint: 'Ожидается подпись' } : undefined
  }
  switch (Number(record[state])) {
    case State.signed:
      return { icon: 'fa-file-signature text-success', hint: 'Подписано ЭЦП' }
    case State.beingChecked:
      return { icon: 'fa-spinner fa-spin text-info', hint: 'Проверка подписи' }
    case State.failed:
      // `cert_info` holds the reasons by the user's id, as `failed` below writes them.
      return {
        icon: 'fa-triangle-exclamation text-danger',
        hint: record.cert_info?.[String(record[user])] || 'Подпись не прошла проверку!',
      }
    // A state that is missing becomes NaN and ends here, together with 0.
    default:
      return { icon: awaited, hint: 'Ожидает подписания' }
  }
}

export const awaitsOwnSignature = (record: ProtocolRecord): boolean =>
  Object.values(signers).some(({ user, state }) => {
    // False for somebody else's line, and the strict comparison below doesn't take that false for
    // the 0 of `State.awaited`. A failed signature counts as well, since it has to be made again.
    const own = Number(record[user]) === Number(session.user.id) && Number(record[state] ?? 0)
    return own === State.awaited || own === State.failed
  })

interface CheckMessage {
  id?: number | string
  mess?: string
  to?: { fn?: string }[]
}

/** Writes the outcome of the server's signature checks into the record. */
export function followSignatures(protocol: OpenProtocol): void {
  // Gives the fields of the signers that the message names. Messages for another protocol, or for
  // one below `Status.approved`, give none, and unknown keys are dropped.
  function named({ id, to }: CheckMessage) {
    if (Number(id) !== protocol.id || protocol.record.status < Status.approved) return []
    return Object.values(to ?? {}).flatMap((entry) => (isSigner(entry?.fn) ? signers[entry.fn] : []))
  }

  function failed(message: CheckMessage): void {
    for (const { user, state } of named(message)) {
      // Read anew for each signer, so that the reason just written for one is kept when the next
      // is added.
      const { record } = protocol
      const cert_info = { ...record.cert_info, [String(record[user])]: message.mess ?? '' }
      protocol.take({ [state]: State.failed, cert_info })
    }
  }

  // The signed protocol counts as its scan. The message doesn't bring the file's name, so any will do.
  function verified(message: CheckMessage): void {
    for (const { state } of named(message)) protocol.take({ [state]: State.signed, scan_prot: 'signed' })
  }

  // Both are registered with the protocol's visit.
  whenPushed<CheckMessage>('ProtForSignErrorCheck', failed, protocol.visit)
  whenPushed<CheckMessage>('ProtForSignCheckSuccess', verified, protocol.visit)
}
