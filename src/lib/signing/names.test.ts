/*
 * Checks `certificateName` with whole distinguished names: quoted and unquoted commas, doubled
 * quotes, unknown tags, a repeated tag and an empty text.
 */
import { expect, test } from '@playwright/test'
import { type CertificateName, certificateName } from './names.ts'

test('a distinguished name is read by its tags', () => {
  // In the unquoted address, the comma before `д. 1` belongs to the value because no tag follows,
  // while the one before `T=` ends it. `ИНН ЮЛ` is a different tag from `ИНН`, so it yields no
  // `inn`.
  const cases: [text: string, name: CertificateName][] = [
    [
      'CN="ООО ""Лифт, ремонт""", ИНН=007701234560, ОГРН=1107746123459, СНИЛС=11223344595',
      { name: 'ООО "Лифт, ремонт"', inn: '007701234560', ogrn: '1107746123459', snils: '11223344595' },
    ],
    [
      'SN=Петрова, G=Анна Ильинична, ИНН ЮЛ=7701234560, 1.2.643.100.4=7701234560, E=anna@lift.example',
      { sname: 'Петрова', pname: 'Анна Ильинична', email: 'anna@lift.example' },
    ],
    [
      'STREET="ул. Лесная, д. 1, INN=5", L=Москва, S=77 г. Москва, C=RU',
      { address: 'ул. Лесная, д. 1, INN=5', city: 'Москва', region: '77 г. Москва', country: 'RU' },
    ],
    ['STREET=ул. Лесная, д. 1, T=Инженер', { address: 'ул. Лесная, д. 1', post: 'Инженер' }],
    ['OU=Первый, OU=Второй', { postType: 'Первый' }],
    ['', {}],
  ]
  for (const [text, name] of cases) expect(certificateName(text), text).toEqual(name)
})
