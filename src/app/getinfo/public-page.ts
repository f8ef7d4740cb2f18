/*
 * Gives the public pages their common frame and their whole course of loading. Entering a page
 * builds the request from the code in the route, shows a spinner, then draws the reply, an empty
 * state, a refusal or a failure with a retry. Subject, heading and drawing come from the caller.
 * Every state is rendered into the same block, so each replaces the one before.
 */
import { html, nothing, render, type TemplateResult } from 'lit-html'
import './getinfo.css'
import { outside } from '#lib/config.ts'
import type { Page } from '#lib/page/page.ts'
import { emptyState, failedState } from '#lib/page/states.ts'
import { connection, header, isSessionEnd, post, RequestFailure } from '#lib/server/request.ts'
import type { Visit } from '#lib/visit.ts'
import { publicRequest, type Subject } from './request.ts'

interface PublicPage<R> {
  subject: Subject
  heading: string
  /** Nothing for a reply that doesn't know the code. */
  draw(reply: R): TemplateResult | undefined
  /**
   * Called after the information is on the screen; the protocol page uses it to move a signed-in
   * user on.
   */
  drawn?(reply: R): unknown
  /** Shown instead of the information after a 403. */
  refused?(code: string): TemplateResult
}

const loading = html`<p class="content-state">
  <span class="spinner-border spinner-border-sm" aria-hidden="true"></span> Загрузка...
</p>`

/** A page that a QR code opens: the reply to one request. */
export function publicPage<R>({ subject, heading, draw, drawn, refused }: PublicPage<R>): Page {
  async function load(visit: Visit, block: HTMLElement): Promise<unknown> {
    const code = String(visit.params.qr)
    const deployment = { hasServer: Boolean(connection.url), setting: outside, now: Date.now() }
    const request = publicRequest(subject, code, deployment)
    // Without a server or a public endpoint there is nothing to ask, so this ends before the
    // spinner appears.
    if (!request) return render(emptyState('Не указан сервер'), block)
    render(loading, block)
    // The first attempt passes no headers of its own. The second passes only the language and
    // `Out`, leaving the token behind.
    const ask = (headers?: Record<string, string>) =>
      post<R>(request.path, request.fields, { visit, readsOk: true, headers })
    try {
      const reply = await ask().catch((failure) => {
        // The page is public: once the stored session has ended, it is read without one.
        if (isSessionEnd(failure) && header.token) return ask({ Lang: header.Lang, Out: header.Out })
        throw failure
      })
      // A null reply and a `draw` that returns undefined both end in the 'not found' state.
      render((reply && draw(reply)) ?? emptyState('Информация не найдена'), block)
      // A promise from `drawn` is returned without being awaited here, so its rejection goes to
      // the caller and not to the `catch` below.
      return reply && drawn?.(reply)
    } catch (failure) {
      // A page without `refused` treats a 403 like any other failure and offers a retry.
      if (refused && failure instanceof RequestFailure && failure.status === 403)
        return render(refused(code), block)
      render(
        failedState('Не удалось получить информацию', () => load(visit, block)),
        block,
      )
      // The message is drawn first, then the failure is passed on, except for the end of a
      // session, which stops here.
      if (!isSessionEnd(failure)) throw failure
    }
  }

  return {
    view: () => html`<div class="public-page">
      <div class="public-name"><img src="/favicon.svg" alt="" /> Korvim</div>
      <section class="panel">
        <header class="panel-header"><i class="fas fa-circle-info" aria-hidden="true"></i><h1>${heading}</h1></header>
        <div class="panel-content" aria-live="polite"></div>
      </section>
    </div>`,
    enter(visit, page) {
      // The class sits on the body, outside this page's own markup, so it has to be taken off when
      // the visit ends.
      document.body.classList.add('account')
      visit.onEnd(() => document.body.classList.remove('account'))
      return load(visit, page.querySelector('.panel-content')!)
    },
  }
}

/** A labelled value; nothing without the value. */
export const line = (label: string, value?: string | number) =>
  value ? html`<p class="public-line"><span>${label}</span><b>${value}</b></p>` : nothing
