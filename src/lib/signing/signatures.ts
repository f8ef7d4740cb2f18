import { outside } from '../config.ts'
import {
  type CertificateStore,
  certificatesIn,
  type PluginCertificate,
  type SignatureType,
  signatureReady,
  signBase64,
} from '../device/signature.ts'
import { toBase64 } from '../text/base64.ts'
import { type CertificateName, certificateName } from './names.ts'

/** A certificate with parsed subject and issuer. */
export interface Certificate extends Omit<PluginCertificate, 'subjectName' | 'issuerName'> {
  subject: CertificateName
  issuer: CertificateName
}

const authorityWithOwnTimeStamps = '1027739113049'

function timeStampServer(certificate: Certificate | object, type: SignatureType): string {
  if (type === 'CADES_BES') return ''
  const hasOwn = 'issuer' in certificate && certificate.issuer.ogrn === authorityWithOwnTimeStamps
  return outside(hasOwn ? 'secondTimeStampServer' : 'timeStampServer')
}

type Files = FileList | File[]

const isList = (data: unknown): data is Files =>
  Array.isArray(data) || (typeof FileList !== 'undefined' && data instanceof FileList)

/** Electronic signatures, made on the user's machine: detached, with the signer's certificate chain. */
export class ClCryptoEDS {
  /** Whether the plug-in was available at the last check. */
  isReady = false
  /** The certificates that were listed last. */
  list: Certificate[] = []

  async init(): Promise<void> {
    this.isReady = false
    await signatureReady()
    this.isReady = true
  }

  /** The certificates that are valid now; by default those of the user's personal store. */
  async getCertificates(location?: number, name?: string, mode?: number): Promise<Certificate[]> {
    const store: CertificateStore = { location, name, mode }
    const found = await certificatesIn(store)
    this.list = found.map(({ subjectName, issuerName, ...certificate }) => ({
      ...certificate,
      subject: certificateName(subjectName),
      issuer: certificateName(issuerName),
    }))
    return this.list
  }

  sign(certificate: Certificate | object, data: Files, type?: SignatureType): Promise<string[]>
  sign(certificate: Certificate | object, data: File | string, type?: SignatureType): Promise<string>
  sign(
    certificate: Certificate | object,
    data: Files | File | HTMLInputElement | string,
    type?: SignatureType,
  ): Promise<string | string[]>
  sign(
    certificate: Certificate | object,
    data: Files | File | HTMLInputElement | string,
    type?: SignatureType,
  ): Promise<string | string[]> {
    if (data instanceof File) return this.signFile(certificate, data, type)
    if (data instanceof HTMLInputElement) return this.signFileList(certificate, data.files ?? [], type)
    if (isList(data)) return this.signFileList(certificate, data, type)
    return this.signString(certificate, data, true, type)
  }

  /** Signs a text of single-byte characters, or the bytes of a Base64 text. */
  async signString(
    certificate: Certificate | object,
    data: string,
    encode = true,
    type: SignatureType = 'CADES_BES',
  ): Promise<string> {
    const key = '$original' in certificate ? certificate.$original : certificate
    return signBase64(key, encode ? btoa(data) : data, type, timeStampServer(certificate, type))
  }

  async signFile(certificate: Certificate | object, file: File, type?: SignatureType): Promise<string> {
    return this.signString(certificate, toBase64(new Uint8Array(await file.arrayBuffer())), false, type)
  }

  /** Signs several files at once; the signatures have the order of the files. */
  signFileList(certificate: Certificate | object, files: Files, type?: SignatureType): Promise<string[]> {
    return Promise.all(Array.from(files, (file) => this.signFile(certificate, file, type)))
  }
}

export const CryptoEDS = new ClCryptoEDS()
