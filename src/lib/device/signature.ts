import { outside } from '../config.ts'
import { loadScript } from './script.ts'

export type SignatureType = 'CADES_BES' | 'CADES_T' | 'CADES_X_LONG_TYPE_1'

/** A certificate in the user's store, as the plug-in describes it. */
export interface PluginCertificate {
  /** The plug-in's own object; signing takes it. */
  $original: object
  subjectName: string
  issuerName: string
  version: number
  serialNumber: string
  thumbprint: string
  validFrom: string
  validTo: string
  hasPrivate: boolean
  isValid: boolean
}

/** Where certificates are looked for; by default the user's personal store, with the highest access allowed. */
export interface CertificateStore {
  location?: number
  name?: string
  mode?: number
}

interface Store {
  Open(location: number, name: string, mode: number): Promise<void>
  Certificates: Promise<Certificates>
  Close(): Promise<void>
}

interface Certificates {
  Count: Promise<number>
  Find(by: number): Promise<Certificates>
  /** Counted from 1. */
  Item(place: number): Promise<Certificate>
}

interface Certificate {
  SubjectName: Promise<string>
  IssuerName: Promise<string>
  Version: Promise<number>
  SerialNumber: Promise<string>
  Thumbprint: Promise<string>
  ValidFromDate: Promise<string>
  ValidToDate: Promise<string>
  HasPrivateKey(): Promise<boolean>
  IsValid(): Promise<{ Result: Promise<boolean> }>
}

interface Signer {
  propset_Certificate(certificate: object): Promise<void>
  propset_Options(options: number): Promise<void>
  propset_TSAAddress(address: string): Promise<void>
}

interface SignedData {
  propset_ContentEncoding(encoding: number): Promise<void>
  propset_Content(content: string): Promise<void>
  SignCades(signer: Signer, type: number, detached: boolean): Promise<string>
}

interface Objects {
  'CAdESCOM.Store': Store
  'CAdESCOM.CPSigner': Signer
  'CAdESCOM.CadesSignedData': SignedData
}

interface Plugin extends PromiseLike<unknown> {
  CreateObjectAsync<Name extends keyof Objects>(name: Name): Promise<Objects[Name]>
}

declare global {
  interface Window {
    cadesplugin?: Plugin
  }
}

const currentUserStore = 2
const highestAccess = 2
const validNow = 9
const wholeChain = 1
const base64ToBinary = 1
const types: Record<SignatureType, number> = { CADES_BES: 1, CADES_T: 5, CADES_X_LONG_TYPE_1: 0x5d }

const notActivated = () => new Error('Cadesplugin not activated')

type Create = Plugin['CreateObjectAsync']

/** Waits for the plug-in, and gives the function that creates its objects. */
async function plugin(): Promise<Create> {
  const address = outside('signaturePlugin')
  if (!window.cadesplugin && address) await loadScript(address)
  const found = window.cadesplugin
  if (!found) throw notActivated()
  await found
  return (name) => found.CreateObjectAsync(name)
}

/** Resolves once the plug-in is ready; fails when it is missing or disabled. */
export async function signatureReady(): Promise<void> {
  const create = await plugin()
  await create('CAdESCOM.Store').catch(() => {
    throw notActivated()
  })
}

async function told(certificate: Certificate): Promise<PluginCertificate> {
  return {
    $original: certificate,
    subjectName: await certificate.SubjectName,
    issuerName: await certificate.IssuerName,
    version: await certificate.Version,
    serialNumber: await certificate.SerialNumber,
    thumbprint: await certificate.Thumbprint,
    validFrom: await certificate.ValidFromDate,
    validTo: await certificate.ValidToDate,
    hasPrivate: await certificate.HasPrivateKey(),
    isValid: await (await certificate.IsValid()).Result,
  }
}

export async function certificatesIn(wanted: CertificateStore = {}): Promise<PluginCertificate[]> {
  const { location = currentUserStore, name = 'My', mode = highestAccess } = wanted
  const create = await plugin()
  const store = await create('CAdESCOM.Store')
  await store.Open(location, name, mode)
  try {
    const found = await (await store.Certificates).Find(validNow)
    const certificates: PluginCertificate[] = []
    for (let place = 1; place <= (await found.Count); place++)
      certificates.push(await told(await found.Item(place)))
    return certificates
  } finally {
    await store.Close()
  }
}

/** A detached signature over the bytes of a Base64 text, with the signer's whole chain, as Base64. */
export async function signBase64(
  certificate: object,
  content: string,
  type: SignatureType,
  timeStampServer = '',
): Promise<string> {
  const create = await plugin()
  const signer = await create('CAdESCOM.CPSigner')
  await signer.propset_Certificate(certificate)
  await signer.propset_Options(wholeChain)
  if (timeStampServer) await signer.propset_TSAAddress(timeStampServer)
  const data = await create('CAdESCOM.CadesSignedData')
  await data.propset_ContentEncoding(base64ToBinary)
  await data.propset_Content(content)
  return data.SignCades(signer, types[type], true)
}
