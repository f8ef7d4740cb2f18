/*
 * Issues RSA test certificates and makes and checks detached CMS signatures with them. The
 * structures are put together from the DER writers, while node:crypto supplies the keys, hashes
 * and raw signatures. A certificate record keeps its private key, so it can later sign content or
 * be passed as the authority for another certificate. Signing and checking build the signed
 * attributes with the same function, and the check relies on both results having the same length.
 */
import { createHash, generateKeyPairSync, type KeyObject, sign, verify } from 'node:crypto'
import {
  bits,
  identifier,
  implicit,
  integer,
  nothing,
  octets,
  sequence,
  set,
  tagged,
  text,
  time,
  yes,
} from './der.ts'

/** A distinguished name: tag → value. */
export type Name = Record<string, string>

export interface TestCertificate {
  subject: Name
  issuer: Name
  serialNumber: string
  thumbprint: string
  validFrom: Date
  validTo: Date
  /** The certificate in binary form (DER). */
  bytes: Buffer
  /**
   * The private key. `verify` accepts it as well, since the public key can be derived from it.
   */
  key: KeyObject
  /** The issuer's certificate. */
  authority?: TestCertificate
}

const tags: Record<string, string> = {
  CN: '2.5.4.3',
  SN: '2.5.4.4',
  C: '2.5.4.6',
  L: '2.5.4.7',
  S: '2.5.4.8',
  STREET: '2.5.4.9',
  O: '2.5.4.10',
  OU: '2.5.4.11',
  T: '2.5.4.12',
  G: '2.5.4.42',
  E: '1.2.840.113549.1.9.1',
  INN: '1.2.643.3.131.1.1',
  OGRN: '1.2.643.100.1',
  SNILS: '1.2.643.100.3',
}

const sha256 = () => sequence(identifier('2.16.840.1.101.3.4.2.1'), nothing())
const rsaWithSha256 = () => sequence(identifier('1.2.840.113549.1.1.11'), nothing())
const hash = (bytes: Buffer, algorithm = 'sha256') => createHash(algorithm).update(bytes).digest()

/**
 * The parts are written in the order of the record's keys. A tag absent from `tags` makes
 * `identifier` throw.
 */
const nameBytes = (name: Name) =>
  sequence(...Object.entries(name).map(([tag, value]) => set(sequence(identifier(tags[tag]!), text(value)))))

/** Marks a certificate as an authority, which may issue others. */
const isAuthority = () =>
  tagged(3, sequence(sequence(identifier('2.5.29.19'), yes(), octets(sequence(yes())))))

/** Issues a certificate; without an authority it is self-signed. */
export function certificateFor(
  subject: Name,
  [validFrom, validTo]: [Date, Date],
  authority?: TestCertificate,
): TestCertificate {
  const { publicKey, privateKey } = generateKeyPairSync('rsa', { modulusLength: 2048 })
  // The serial number depends on the subject alone, so the same subject gets the same one again.
  // It is `4a` and 15 bytes of hash, 16 bytes in all; the leading `4a` keeps the integer positive
  // without padding.
  const serialNumber = `4a${hash(nameBytes(subject)).toString('hex', 0, 15)}`
  const issuer = authority?.subject ?? subject
  const content = sequence(
    tagged(0, integer('02')),
    integer(serialNumber),
    rsaWithSha256(),
    nameBytes(issuer),
    sequence(time(validFrom), time(validTo)),
    nameBytes(subject),
    publicKey.export({ type: 'spki', format: 'der' }),
    ...(authority ? [] : [isAuthority()]),
  )
  // The signature covers exactly the bytes of `content`, so nothing in it may change after this
  // point.
  const bytes = sequence(
    content,
    rsaWithSha256(),
    bits(sign('sha256', content, authority?.key ?? privateKey)),
  )
  const thumbprint = hash(bytes, 'sha1').toString('hex').toUpperCase()
  return { subject, issuer, serialNumber, thumbprint, validFrom, validTo, bytes, key: privateKey, authority }
}

const attribute = (type: string, value: Buffer) => sequence(identifier(type), set(value))

const plainData = () => identifier('1.2.840.113549.1.7.1')
const digestOf = (content: Buffer) => attribute('1.2.840.113549.1.9.4', octets(hash(content)))

/**
 * DER wants the members of a set in byte order, and `set` does not sort them itself. The current
 * time is among them, so two calls can give different bytes.
 */
const signedAttributes = (signer: TestCertificate, content: Buffer) =>
  set(
    ...[
      attribute('1.2.840.113549.1.9.3', plainData()),
      attribute('1.2.840.113549.1.9.5', time(new Date())),
      digestOf(content),
      attribute('1.2.840.113549.1.9.16.2.47', sequence(sequence(sequence(octets(hash(signer.bytes)))))),
    ].sort(Buffer.compare),
  )

/**
 * The length of a signature by a 2048-bit key, 2048 / 8; it has to follow `modulusLength`.
 */
const keyBytes = 256

/** Checks a signature of `detachedSignature`, which ends with its attributes, the algorithm and the value. */
export function isSignatureOf(signature: Buffer, signer: TestCertificate, content: Buffer): boolean {
  const value = signature.subarray(-keyBytes)
  // Counted from the end of the signature: 15 bytes of algorithm plus 260 of value (256 and a
  // 4-byte header) put the end of the attributes at -275.
  const end = -(rsaWithSha256().length + octets(value).length)
  // Serves for its length and first byte only. The signing time differs, but its text has a fixed
  // length, so the sizes agree.
  const expected = signedAttributes(signer, content)
  // The signature stores the attributes under an implicit tag, while the signed bytes began with
  // the tag of a set, so that first byte is put back.
  const attributes = Buffer.concat([
    expected.subarray(0, 1),
    signature.subarray(end - expected.length + 1, end),
  ])
  return attributes.includes(digestOf(content)) && verify('sha256', attributes, signer.key, value)
}

/** A detached signature over the content, with the signer's chain. */
export function detachedSignature(signer: TestCertificate, content: Buffer): Buffer {
  const signerId = sequence(nameBytes(signer.issuer), integer(signer.serialNumber))
  const attributes = signedAttributes(signer, content)
  const signerInfo = sequence(
    integer('01'),
    signerId,
    sha256(),
    implicit(0, attributes),
    rsaWithSha256(),
    octets(sign('sha256', attributes, signer.key)),
  )
  // Goes one level up at most. A Buffer is not an array, so `flatMap` keeps it whole, while a
  // missing authority disappears.
  const chain = [signer, signer.authority].flatMap((one) => one?.bytes ?? [])
  const signedData = sequence(
    integer('01'),
    set(sha256()),
    sequence(plainData()),
    tagged(0, ...chain),
    set(signerInfo),
  )
  return sequence(identifier('1.2.840.113549.1.7.2'), tagged(0, signedData))
}
