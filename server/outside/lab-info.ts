/*
 * Answers a lookup by INN with the details of an accredited laboratory, and gives the client the
 * addresses and key it needs. The name comes from the registered party, while the other varying
 * details are drawn from a generator seeded with the INN, so no records are stored.
 */
import { Refusal } from '../engine/definition/definitions.ts'
import { type SentRecord, textOf } from '../http/fields.ts'
import { person } from '../samples/people.ts'
import { Random, seedOf } from '../samples/random.ts'
import type { OutsidePiece } from './pieces.ts'
import { registeredParty } from './suggestions/parties.ts'

const accessKey = 'standin000000000000000000000'

/** Every firm that the suggestion service knows has a laboratory. */
function entryOf({ inn, key }: SentRecord) {
  // The key is checked before the lookup, and it is the same one that `names` hands to the client.
  if (key !== accessKey) throw new Refusal(403, { title: 'Неверный ключ' })
  const firm = registeredParty(inn)
  // An unknown INN is not an error: the reply just has no `res`.
  if (!firm) return {}
  // The draws share one generator, so adding or moving one changes the later values for the same
  // INN.
  const random = new Random(seedOf(textOf(inn)))
  const { fname, name, oname } = person(random)
  return {
    res: {
      regNumber: `RA.RU.21ЛФ${random.whole(10, 99)}`,
      regDate: random.day(2015, 2024),
      id: random.whole(10_000, 39_999),
      LabFullName: `Испытательная лаборатория ${firm.value}`,
      LabShortName: `ИЛ ${firm.value}`,
      LabAddress: `г. Москва, ул. Приборная, д. ${random.whole(1, 60)}`,
      description: 'Испытания и измерения при оценке соответствия лифтов',
      OrgFullName: firm.value,
      OrgShortName: firm.value,
      headPost: 'Начальник лаборатории',
      headPerson: { surname: fname, name, patronymic: oname },
      contacts: {
        phone: `+7495${random.whole(1_000_000, 9_999_999)}`,
        site: 'lab.example',
        email: 'info@lab.example',
      },
    },
  }
}

/** The service that knows accredited laboratories, and the addresses of the registries that screens link to. */
export const labInfo: OutsidePiece = {
  // `labInfo` is only the prefix; the lookup answers at `/outside/get/fsa_inf`.
  names: () => ({
    labInfo: '/outside/',
    labInfoKey: accessKey,
    accreditationRegistry: 'https://accreditation.example/',
    metrologyRegistry: 'https://metrology.example/',
    extensionStore: 'https://extensions.example/korvim-sync',
  }),
  answers: { 'get/fsa_inf': entryOf },
}
