/*
 * Leads the user through two uploads to a result, rendering each step over the previous one in the
 * same element. The reply to the document gives a sid, which askSignature puts into the path of
 * the second upload, so the steps can't change places. The reply to the signature gives the
 * signers, from which headline makes one verdict and signerBlock a section for each. File name and
 * sid live only in the closures, so the heading's button can start afresh by calling askDocument.
 */
import { html, nothing, render } from 'lit-html'
import { embed } from '#lib/page/embed.ts'
import { withQuery } from '#lib/server/files/download.ts'
import { icon } from '#lib/text/icon.ts'
import type { Visit } from '#lib/visit.ts'
import { fileHeading, uploadArea } from './upload-area.ts'

type Subject = Partial<
  Record<'Name' | 'C' | 'Region' | 'City' | 'Address' | 'SurName' | 'GivenName' | 'Post', string>
>

interface Signer {
  cert?: {
    IsValid?: boolean
    /** The form of the signature. */
    Cade?: string
    Subject?: Subject
    SerialNumber?: string
    Issuer?: { Name?: string }
    ValidFrom?: string
    ValidTo?: string
  }
  /** When it was signed. */
  ts?: string
}

/**
 * One template serves both the headline and the signer sections.
 */
const notVerified = html`<span class="text-danger">${icon('fas fa-xmark')} Подпись НЕ проверена</span>`

/**
 * Only a literal true counts: a signer without a certificate, or with IsValid missing, is not
 * verified.
 */
const isValid = ({ cert }: Signer) => cert?.IsValid === true

function headline(signers: Signer[]) {
  // The last valid signer sets the wording: a valid CADES_T signer followed by an invalid one
  // gives the headline with the time mark. If no signer is valid, or the list is empty, it is
  // notVerified.
  const signer = signers.findLast(isValid)
  if (!signer) return notVerified
  switch (signer.cert?.Cade) {
    case 'CADES_X_LONG_TYPE_1':
      return html`<span class="text-success">${icon('fas fa-check')} Подписано <u>усовершенствованной</u> квалифицированной ЭЦП</span>`
    case 'CADES_T':
      return html`<span class="text-warning">${icon('fas fa-check text-success')} Подписано квалифицированной ЭЦП с отметкой времени</span>`
    default:
      return html`<span class="text-success">${icon('fas fa-check')} Подпись проверена</span>`
  }
}

/**
 * Empty text drops the whole line with its label, so a certificate without an issuer name shows no
 * bare "Выдан:".
 */
const line = (look: string, text: string | undefined, before: unknown = nothing) =>
  text ? html`<div class=${look}>${before} ${text}</div>` : nothing

function signerBlock(signer: Signer) {
  // Each missing level falls back to an empty object, so a signer without a certificate still gets
  // a section with its verdict. Address and name parts are filtered before joining: C 'RU' and
  // City 'Казань' without a region give 'RU, Казань', with no stray comma.
  const { Subject, SerialNumber, Issuer, ValidFrom, ValidTo } = signer.cert ?? {}
  const { Name, C, Region, City, Address, SurName, GivenName, Post } = Subject ?? {}
  return html`<section class="signer">
    ${line('fs-5', Name, icon('fas fa-certificate'))}
    ${line('small', [C, Region, City, Address].filter(Boolean).join(', '))}
    ${line('fs-5', [SurName, GivenName].filter(Boolean).join(' '), icon('fas fa-user'))} ${line('small', Post)}
    <hr />
    ${line('fs-5', SerialNumber)} ${line('', Issuer?.Name, 'Выдан:')}
    ${line('', ValidFrom, html`${icon('fas fa-clock')} Дата выдачи:`)}
    ${line('', ValidTo, html`${icon('fas fa-clock-rotate-left')} Действителен до:`)}
    <hr />
    ${
      isValid(signer)
        ? html`<b class="text-success">${icon('fas fa-check')} Подпись подтверждена!</b><br />
            Подпись была создана для проверяемого документа, и он после этого не был изменён.`
        : html`<b>${notVerified}</b>`
    }
    ${line('', signer.ts, html`${icon('fas fa-calendar')} Подпись создана:`)}
  </section>`
}

/** Has the server check a detached signature against its document: first the document, then the signature. */
export function verifyTool(element: HTMLElement, visit: Visit): void {
  function askDocument(): void {
    const area = uploadArea<{ sid: string }>({
      id: 'ETP_check_File',
      path: 'system/etp_sign?action=checkFile',
      needs: 'sid',
      done: ({ sid }, { name }) => askSignature(sid, name),
    })
    render(html`<div id="CheckETP_step_1"><h3>Подписанный документ</h3>${embed(area, visit)}</div>`, element)
  }

  function askSignature(id: string, name: string): void {
    const heading = html`<div id="CheckETP_name">${fileHeading(name, 'Проверить другой', askDocument)}</div>`
    const showResult = (signers: Signer[]) =>
      render(
        html`${heading}<div id="CheckETP_step_r"><h3 role="status">${headline(signers)}</h3>${signers.map(signerBlock)}</div>`,
        element,
      )
    const area = uploadArea<{ res: Record<string, Signer> }>({
      id: 'ETP_check_Sgn',
      path: withQuery('system/etp_sign', { action: 'checkSgn', id }),
      heading: 'Переместите подпись сюда или нажмите на это поле',
      formats: '.sig, .sgn',
      needs: 'res',
      // The keys of res are dropped, but the order of its values still matters, as it decides
      // which valid signer is the last for headline.
      done: ({ res }) => showResult(Object.values(res)),
    })
    render(html`${heading}<div id="CheckETP_step_2">${embed(area, visit)}</div>`, element)
  }

  askDocument()
}
