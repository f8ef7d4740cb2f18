/** The lift's data that a full inspection or an examination keeps in the document. */
export interface MainParameters {
  /** The type of the shaft. */
  shaft?: number | null
  control?: number | null
  /** The machine room. */
  mr?: number | null
  /** 2 when the lift carries disabled persons, 1 when not. */
  sedentary?: number | null
  /** The same for firefighters. */
  fire?: number | null
  /** The date of putting into service. */
  startDate?: string | null
  /** The height of travel in metres, as typed. */
  heightf?: string | null
  model?: string | null
}
