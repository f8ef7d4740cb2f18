/*
 * Reads and writes SIP messages as plain text and checks digest credentials. `parse` turns a text
 * into a message whose headers are looked up on demand; `replyTo` takes such a request and builds
 * the answer through `compose`. No state is kept between calls.
 */
import { createHash } from 'node:crypto'

export interface SipMessage {
  /** Of a request, or of the request that a reply answers. */
  method: string
  /** 0 for a request. */
  status: number
  /**
   * Ignores the case of the name, gives the first match, and an empty string when there is none.
   */
  header(name: string): string
  body: string
}

type Headers = Record<string, string | number>

export function parse(text: string): SipMessage {
  const [head = '', ...body] = text.split('\r\n\r\n')
  const [first = '', ...lines] = head.split('\r\n')
  const header = (name: string) =>
    lines
      .find((line) => line.toLowerCase().startsWith(`${name.toLowerCase()}:`))
      ?.slice(name.length + 1)
      .trim() ?? ''
  return {
    method: header('CSeq').split(' ')[1] ?? '',
    status: first.startsWith('SIP/') ? Number(first.split(' ')[1]) : 0,
    header,
    body: body.join('\r\n\r\n'),
  }
}

/**
 * The empty item before the body makes the blank line that ends the headers. Content-Length counts
 * bytes, which differ from characters outside ASCII.
 */
export function compose(first: string, headers: Headers, body = ''): string {
  const all = {
    ...(body && { 'Content-Type': 'application/sdp' }),
    ...headers,
    'Content-Length': Buffer.byteLength(body),
  }
  return [first, ...Object.entries(all).map(([name, value]) => `${name}: ${value}`), '', body].join('\r\n')
}

/**
 * The phone matches a reply to its request by these five headers, so they go back unchanged unless
 * `headers` overrides one.
 */
export function replyTo(request: SipMessage, status: string, headers: Headers = {}, body = ''): string {
  const echoed = ['Via', 'From', 'To', 'Call-ID', 'CSeq'].map((name) => [name, request.header(name)])
  return compose(`SIP/2.0 ${status}`, { ...Object.fromEntries(echoed), ...headers }, body)
}

/** The user part of an address header. */
export const userIn = (address: string) => decodeURIComponent(/sip:([^@>]*)@/.exec(address)?.[1] ?? '')

const md5 = (...parts: string[]) => createHash('md5').update(parts.join(':')).digest('hex')

/** Whether a request carries the digest of this password. */
export function proves(request: SipMessage, password: string, nonce: string): boolean {
  // Finds quoted values only; a missing one gives an empty string.
  const part = (name: string) =>
    new RegExp(`\\b${name}="([^"]*)"`).exec(request.header('Authorization'))?.[1] ?? ''
  // The digest form without `qop`. The nonce is the caller's, so a response computed for another
  // one fails.
  const expected = md5(
    md5(part('username'), part('realm'), password),
    nonce,
    md5(request.method, part('uri')),
  )
  return part('response') === expected
}
