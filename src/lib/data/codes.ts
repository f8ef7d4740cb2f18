import { html, type TemplateResult } from 'lit-html'

/** What a code of the server means to people. */
export interface Code {
  label: string
  /** Icon classes. */
  icon?: string
  /** A text colour class, such as `text-success`. */
  color?: string
  /** The code's place on a scale of colours, such as `#f8696b`. */
  background?: string
  /** The text in filters, where it differs from the label. */
  filter?: string
}

export interface CodeTable {
  codes: string[]
  /** The code's meaning; codes are compared as text. What an unknown code shows is for the caller to say. */
  get: (code: unknown) => Code | undefined
}

/** Codes stand in ascending order, negative ones last, unless `order` lists them. */
export function codeTable(meanings: Record<string | number, Code>, order?: (string | number)[]): CodeTable {
  return {
    codes: order?.map(String) ?? Object.keys(meanings),
    get: (code) => (Object.hasOwn(meanings, String(code)) ? meanings[String(code)] : undefined),
  }
}

export const codeIcon = ({ icon = '', color = '', label }: Code): TemplateResult =>
  html`<i class="fa-lg fa-fw ${icon} ${color}" title=${label} role="img" aria-label=${label}></i>`
