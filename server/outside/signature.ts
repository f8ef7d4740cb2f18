/*
 * Stands in for a signature plug-in, with test certificates made in memory on first use. The page
 * lists them and asks for signatures through `answers`, while server code looks certificates up by
 * number, thumbprint or signed content. Signing in takes two steps: `challengeFor` stores a random
 * text for the owner of a certificate, and `signerOf` later trades that text for the login.
 * Checking the signature itself is left to the caller.
 */
import { randomBytes } from 'node:crypto'
import { Refusal } from '../engine/definition/definitions.ts'
import { certificateFor, detachedSignature, type Name, type TestCertificate } from './certificates.ts'
import type { OutsidePiece } from './pieces.ts'

const year = 365 * 24 * 60 * 60 * 1000
/**
 * Takes negative and fractional years: -0.1 is 36.5 days ago.
 */
const yearsFromNow = (years: number) => new Date(Date.now() + years * year)

const authorityName = {
  CN: 'Тестовый удостоверяющий центр',
  O: 'Тестовый удостоверяющий центр',
  L: 'Москва',
  C: 'RU',
}

/**
 * `until` is the end of validity in years from now. The last entry gives `admin` a second
 * certificate, already expired, so a login does not identify one certificate.
 */
const owners: { login: string; name: Name; until: number }[] = [
  {
    login: 'admin',
    until: 1,
    name: {
      CN: 'ООО "Лифт-Эксперт"',
      SN: 'Орлова',
      G: 'Марина Викторовна',
      T: 'Генеральный директор',
      O: 'ООО "Лифт-Эксперт"',
      STREET: 'ул. Лесная, д. 1',
      L: 'Москва',
      INN: '007701234560',
      OGRN: '1107746123459',
    },
  },
  {
    login: 'engineer',
    until: 1,
    name: { CN: 'Соколов Илья Андреевич', SN: 'Соколов', G: 'Илья Андреевич', T: 'Инженер', L: 'Москва' },
  },
  { login: 'admin', until: -0.1, name: { CN: 'Прошлогодний сертификат', L: 'Москва' } },
]

interface Owned extends TestCertificate {
  login: string
}

/**
 * Filled once per process, so the lookups, the list and the signing all work with the same keys
 * and dates.
 */
let made: Owned[] | undefined

/** The test certificates; their numbers are the same at every start, so that a bound one is found again. */
function certificates(): Owned[] {
  if (made) return made
  // The authority's validity, from three years back to five ahead, encloses that of every
  // certificate it issues.
  const authority = certificateFor(authorityName, [yearsFromNow(-3), yearsFromNow(5)])
  made = owners.map(({ login, name, until }) => ({
    login,
    ...certificateFor(name, [yearsFromNow(-1), yearsFromNow(until)], authority),
  }))
  return made
}

/**
 * Letter case is ignored because the page is given serial numbers in upper case, whatever case
 * they are kept in.
 */
export const certificateWith = (part: 'serialNumber' | 'thumbprint', value: string) =>
  certificates().find((one) => one[part].toUpperCase() === value.toUpperCase())

/** The test certificate that a signature carries. */
export const certificateIn = (signed: Buffer) => certificates().find(({ bytes }) => signed.includes(bytes))

/**
 * Pending texts and the logins they were made for. They are held in memory, so a restart voids
 * them.
 */
const challenges = new Map<string, string>()

/** A text that the certificate's owner is to sign, in order to sign in. */
export function challengeFor(serialNumber: string): string {
  const owner = certificateWith('serialNumber', serialNumber)
  if (!owner)
    throw new Refusal(403, { title: 'Вход не выполнен', mess: 'Сертификат не привязан к пользователю' })
  // Sixteen random bytes make 32 hex digits.
  const code = randomBytes(16).toString('hex')
  challenges.set(code, owner.login)
  return code
}

/** Whose certificate was to sign that text; each text serves once. */
export function signerOf(code: string): string | undefined {
  // The login is read before the entry is deleted; a second call with the same text, or one with
  // an unknown text, gives `undefined`.
  const login = challenges.get(code)
  challenges.delete(code)
  return login
}

/**
 * A value with a comma or a quote would break the comma-separated name, so it is wrapped in quotes
 * and its inner quotes are doubled: `ООО "Лифт-Эксперт"` becomes `"ООО ""Лифт-Эксперт"""`.
 */
const quoted = (value: string) => (/[",]/.test(value) ? `"${value.replaceAll('"', '""')}"` : value)
const written = (name: Name) =>
  Object.entries(name)
    .map(([tag, value]) => `${tag}=${quoted(value)}`)
    .join(', ')

/** Answers the page's part of the signature plug-in. */
export const signature: OutsidePiece = {
  names: () => ({ signaturePlugin: '/outside/signature.js' }),
  answers: {
    certificates: () =>
      certificates().map(({ subject, issuer, serialNumber, thumbprint, validFrom, validTo }) => ({
        subject: written(subject),
        issuer: written(issuer),
        serialNumber: serialNumber.toUpperCase(),
        thumbprint,
        validFrom,
        validTo,
      })),
    // The content arrives as base64 and is decoded first, so the signature covers the original
    // bytes and not their encoded text.
    sign: ({ thumbprint, content }) => {
      const signer = certificateWith('thumbprint', String(thumbprint))
      if (!signer) throw new Refusal(404, { mess: 'Нет такого сертификата' })
      return {
        signature: detachedSignature(signer, Buffer.from(String(content), 'base64')).toString('base64'),
      }
    },
  },
}
