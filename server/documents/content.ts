/** What a document says, from top to bottom. A text is a paragraph, a pair a caption with its value. */
export type Block = string | Fact | Heading | Table

export type Fact = [caption: string, value: string]

export interface Heading {
  heading: string
  /** 1 is the document's title. */
  level?: 1 | 2
}

export interface Table {
  columns: Column[]
  rows: string[][]
}

export interface Column {
  heading: string
  /** Its share of the table's width, relative to the other columns. */
  share?: number
}

export const shareOf = ({ share = 1 }: Column) => share

/** The footer of every page. */
export const sampleNote =
  'Образец тестового сервера. Настоящий сервер печатает документы по шаблонам организации.'
