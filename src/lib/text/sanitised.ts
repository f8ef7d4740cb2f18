import DOMPurify from 'dompurify'

const allowedLinks =
  /^(?:(?:https?|mailto|tel|whatsapp|onlinechat|ftp|blob|chrome-extension):|[#/]|[^a-z]|[a-z+.-]+(?:[^a-z+.\-:]|$))/i

/** The only door for markup that comes from outside: active content is taken out, links and formatting live. */
export function sanitised(markup: unknown): DocumentFragment {
  const clean = DOMPurify.sanitize(String(markup ?? ''), {
    RETURN_DOM_FRAGMENT: true,
    ALLOWED_URI_REGEXP: allowedLinks,
    ADD_ATTR: ['target', 'copyTo', 'gac'],
    FORBID_TAGS: ['style', 'form', 'iframe', 'object', 'embed'],
  })
  return clean ?? document.createDocumentFragment()
}

/** The text of a piece of markup, for places that show no formatting. */
export const plainText = (markup: unknown): string => sanitised(markup).textContent ?? ''
