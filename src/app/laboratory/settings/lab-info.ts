/*
 * Fills the laboratory's identity settings from a registry entry found by tax number. The reply is
 * flattened into the form's field names, and form values read before and after the wait decide
 * which fields may be written.
 */
import { outside } from '#lib/config.ts'
import type { Form } from '#lib/form/form.ts'
import { get, quietly } from '#lib/server/request.ts'

type Given = string | number | null

/** A laboratory's entry in the accreditation registry. */
interface Entry {
  regNumber?: Given
  regDate?: Given
  id?: Given
  LabFullName?: Given
  LabShortName?: Given
  LabAddress?: Given
  description?: Given
  OrgFullName?: Given
  OrgShortName?: Given
  headPost?: Given
  headPerson?: { surname?: Given; name?: Given; patronymic?: Given } | null
  contacts?: { phone?: Given; site?: Given; email?: Given } | null
}

/**
 * Taking the two nested objects out leaves the flat rest in `entry`. If either is null or absent,
 * its settings come out undefined and the caller skips them.
 */
const settingsOf = ({ headPerson, contacts, ...entry }: Entry) => ({
  Lab_RNFSA: entry.regNumber,
  Lab_RDFSA: entry.regDate,
  Lab_FSAID: entry.id,
  Lab_FullName: entry.LabFullName,
  Lab_ShortName: entry.LabShortName,
  Lab_Address: entry.LabAddress,
  Lab_Description: entry.description,
  Org_FullName: entry.OrgFullName,
  Org_ShortName: entry.OrgShortName,
  Lab_Head_Post: entry.headPost,
  Lab_Head_Surname: headPerson?.surname,
  Lab_Head_Name: headPerson?.name,
  Lab_Head_Patronymic: headPerson?.patronymic,
  Lab_Phone: contacts?.phone,
  Lab_Web: contacts?.site,
  Lab_Email: contacts?.email,
})

/**
 * Saves the tax number, and then whatever the registry knows about its laboratory. Keeps what the user has typed during
 * the request.
 */
export async function fillIdentity(form: Form, inn: string): Promise<void> {
  // Comes before the configuration check, so the number is kept even where no registry address is
  // set.
  form.pick('Lab_INN', inn)
  if (!outside('labInfo')) return
  // The configured prefix is joined as it stands, so it has to end with a slash. A relative one is
  // resolved against the current page.
  const address = new URL(`${outside('labInfo')}get/fsa_inf`, location.href).href
  const request = get<{ res?: Entry }>(
    address,
    { inn, key: outside('labInfoKey'), fullData: true },
    { headers: {} },
  )
  const before = form.values
  const reply = await form.visit.latest('lab info', quietly(request))
  const now = form.values
  // A reply without `res` becomes an empty entry and changes nothing. Undefined and null are
  // skipped, but an empty string or 0 is written.
  for (const [name, value] of Object.entries(settingsOf(reply?.res ?? {})))
    if (value !== undefined && value !== null && now[name] === before[name]) form.pick(name, value)
}
