/*
 * Runs one XMLHttpRequest as a promise. A 2xx status resolves with the blob and a header reader,
 * even if the body is a refusal, so callers have to examine it; other outcomes reject with a
 * `TransferFailure`.
 */
import { connection, header, parsed, RequestFailure } from '../request.ts'

export interface Transfer {
  body?: FormData | URLSearchParams | Blob
  /** Upload and download progress, in percent. */
  onSent?: (percent: number) => void
  onReceived?: (percent: number) => void
  signal?: AbortSignal
}

export interface Received {
  data: Blob
  header: (name: string) => string | null
}

const share =
  (tell?: (percent: number) => void) =>
  ({ loaded, total }: ProgressEvent) => {
    // `total` is 0 while the length is unknown, and then nothing is reported; 50 of 200 bytes
    // gives 25.
    if (total) tell?.(Math.round((loaded / total) * 100))
  }

/** Uploads or downloads with progress, which `fetch` can't report. */
export function transfer(
  path: string,
  { body, onSent, onReceived, signal }: Transfer = {},
): Promise<Received> {
  return new Promise((resolve, reject) => {
    const request = new XMLHttpRequest()
    request.open(body ? 'POST' : 'GET', connection.apiurl + path)
    request.responseType = 'blob'
    // Read at sending, so that a failure names the token this request used, even if `header`
    // changes meanwhile.
    const { token = '' } = header
    for (const [name, value] of Object.entries(header)) request.setRequestHeader(name, value)
    request.upload.onprogress = share(onSent)
    request.onprogress = share(onReceived)
    request.onload = async () => {
      const received = {
        data: request.response as Blob,
        header: (name: string) => request.getResponseHeader(name),
      }
      if (request.status >= 200 && request.status < 300) resolve(received)
      else reject(new TransferFailure(request.status, await received.data.text(), received.header, token))
    }
    request.onerror = () => reject(new TransferFailure(0, ''))
    // Cancelling therefore looks like a lost connection: status 0, no text.
    request.onabort = request.onerror
    signal?.addEventListener('abort', () => request.abort())
    request.send(body)
  })
}

export class TransferFailure extends RequestFailure {
  readonly header: Received['header']

  constructor(status: number, text: string, header: Received['header'] = () => null, token?: string) {
    super(status, text, parsed(text), token)
    this.header = header
  }
}
