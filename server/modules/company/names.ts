/*
 * Offers two helpers for the company records: one refuses a record without a name, the other turns
 * chosen ids into captions.
 */
import { type Firm, Refusal, type Value } from '#server/authoring.ts'

/**
 * A name of spaces alone counts as empty, yet the name is not trimmed for storing. `field` tells
 * the client which input the refusal concerns.
 */
export function demandName({ name }: { name: string }, field = 'name') {
  if (!name.trim()) throw new Refusal(400, { title: 'Ошибка', mess: 'Укажите название', field })
}

/** Chosen records as a form's select takes them. */
export const titlesById = (firm: Firm, path: string, ids?: Value): Record<string, string> =>
  Object.fromEntries((Array.isArray(ids) ? ids : []).map((id) => [id, firm.captionOf(path, Number(id))]))
