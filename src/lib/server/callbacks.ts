/*
 * Gives the promise-based `send` a callback form: the reply goes to `success`, a `RequestFailure`
 * to `error`, and `complete` runs last in both cases. The returned promise carries no reply.
 */
import { ajaxError } from './failure.ts'
import type { Fields } from './fields.ts'
import { connection, header, type Reply, RequestFailure, send } from './request.ts'

/** Request options for deployments' scripts, with callbacks. */
export interface CallbackOptions {
  data?: Fields | FormData
  success?: (reply: Reply) => void
  error?: (failure: RequestFailure) => void
  complete?: () => void
  headers?: Record<string, string>
}

const withCallbacks =
  (method: 'POST' | 'GET') =>
  async (path: string, options: CallbackOptions = {}): Promise<void> => {
    // A caller's own `error` replaces `ajaxError`, so the common message isn't shown.
    const { data, success, error = ajaxError, complete, headers } = options
    try {
      const reply = await send(path, data, { method, headers })
      success?.(reply)
    } catch (failure) {
      // An exception from `success` lands here too; other kinds than `RequestFailure` reject the
      // promise.
      if (!(failure instanceof RequestFailure)) throw failure
      error(failure)
    } finally {
      complete?.()
    }
  }

/** Adds the defaults that all requests share. */
export const ajaxparams = (path: string, options: CallbackOptions = {}) => ({
  headers: header,
  error: ajaxError,
  ...options,
  url: connection.apiurl + path,
})

export const callbackPost = withCallbacks('POST')
export const callbackGet = withCallbacks('GET')
