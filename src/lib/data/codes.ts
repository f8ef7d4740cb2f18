import { html, type TemplateResult } from 'lit-html'

/** How a server code is shown. */
export interface Code {
  label: string
  /** Icon classes. */
  icon?: string
  /** A text colour class, such as `text-success`. */
  color?: string
  /** The code's place on a scale of colours, such as `#f8696b`. */
  background?: string
  /** The text in filters, if it differs from the label. */
  filter?: string
}

export interface CodeTable {
  codes: string[]
  /** Codes are compared as text; undefined for an unknown one. */
  get: (code: unknown) => Code | undefined
}

/** Codes are in ascending order, negative ones last, unless `order` lists them. */
export function codeTable(meanings: Record<string | number, Code>, order?: (string | number)[]): CodeTable {
  return {
    codes: order?.map(String) ?? Object.keys(meanings),
    get: (code) => (Object.hasOwn(meanings, String(code)) ? meanings[String(code)] : undefined),
  }
}

export const codeIcon = ({ icon = '', color = '', label }: Code): TemplateResult =>
  html`<i class="fa-lg fa-fw ${icon} ${color}" title=${label} role="img" aria-label=${label}></i>`
