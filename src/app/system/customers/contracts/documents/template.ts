import { contractsPath } from '../contract.ts'

export const templatesPath = `${contractsPath}/samples`

/** A template from which the server makes a contract's document. */
export type Template = {
  id: number
  iname: string
  /** The kind of assessment that it serves. */
  tp: number | string
  /** VAT in per cent. */
  nds?: number | string
  /** The advance in per cent and the term that it proposes. */
  prepay?: number | string
  extime?: number | string
  /** Its stored file. */
  template?: string
}
