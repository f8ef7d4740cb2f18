/** Every table, reading and the act of a protocol, each under its own key. Keys that nobody knows are kept. */
export interface TestDocument {
  [key: string]: unknown
}
