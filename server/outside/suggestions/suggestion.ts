/**
 * One suggestion: a display value and typed data, any record by default.
 */
export interface Suggestion<Data = Record<string, unknown>> {
  value: string
  unrestricted_value?: string
  data: Data
}
