/*
 * Builds the fields that tie normative documents to a kind of assessment, and fills them from
 * stored settings. Each family of standards yields one block, and the kind decides which slots a
 * block has. Drawing and filling meet in the field name made by `slotName`, so both have to go
 * through it.
 */
import type { Part } from '#lib/form/fields/part.ts'
import * as field from '#lib/form/fields.ts'
import type { Form } from '#lib/form/form.ts'
import { isRecord, type Values } from '#lib/form/values.ts'
import { Assessment, replacedElements, standards } from '../../codes.ts'
import { workTypeOf } from '../documents/codes.ts'

/**
 * Slots 2 to 5 mean the same for full assessment and examination, which both spread this object.
 */
const special = {
  2: 'Перевозка инвалидов',
  3: 'Перевозка пожарных',
  4: 'Требования к гидравлическому лифту',
  5: 'Требования к малому грузовому лифту',
}

/**
 * The same label sits in slot 1 for full assessment but in slot 0 for examination, so a slot
 * number has no meaning without its kind.
 */
const electric = 'Требования к электрическому лифту'

/** Kind of assessment → slot → what its document is for. */
const slots: Record<number, Record<string, string>> = {
  [Assessment.periodic]: { 0: 'Требования к лифту' },
  [Assessment.partial]: Object.fromEntries(
    replacedElements.codes.map((code) => [code, replacedElements.get(code)!.label]),
  ),
  [Assessment.full]: { 0: 'Техническая документация', 1: electric, ...special },
  [Assessment.examination]: { 0: electric, 1: 'Металлоконструкции', ...special },
}

/**
 * Block 1 and slot 3 give `prm_1[3]`.
 */
const slotName = (block: number | string, did: string) => `prm_${block}[${did}]`

/** A block of slots for each family of standards; the family's code numbers the block. */
export const documentSlots = (kind: number): Part[] =>
  standards.codes.map((gost) =>
    field.section(`Documents${kind}-${gost}`, {
      title: `Нормативные документы: ${standards.get(gost)!.label}`,
      parts: Object.entries(slots[kind] ?? {}).map(([did, label]) =>
        field.lookup(slotName(gost, did), label, {
          width: 4,
          clearable: true,
          placeholder: 'Не выбран',
          path: 'laboratory/nd/hint',
          input: 'list',
          d: { filter: { gost, srv: workTypeOf[kind] } },
        }),
      ),
    }),
  )

/** Chooses the stored documents, block after block up to the first one that is missing. */
export function setPrm(form: Form, set: Values, block = 0): void {
  // Blocks are read from 0 upwards and a gap ends the walk: with `prm_0` and `prm_2` stored, block
  // 2 is never reached.
  const stored = set[`prm_${block}`]
  if (!isRecord(stored)) return
  // For `prm_0` holding slot 1 with value 7 and title "A", the field `prm_0[1]` gets '7' and "A".
  // Entries that are not records leave their field alone.
  for (const [did, document] of Object.entries(stored))
    if (isRecord(document))
      form.set(slotName(block, did), String(document.value ?? ''), String(document.title ?? ''))
  setPrm(form, set, block + 1)
}
