import { parse } from 'node:path'
import {
  defineModule,
  FileReply,
  type Firm,
  isTicked,
  listOf,
  numberOf,
  pdfOfPages,
  Refusal,
  recordOf,
  type Sent,
  stamped,
  storedFile,
  takes,
  textOf,
  zip,
} from '#server/authoring.ts'
import { isSignatureOf } from '#server/outside/certificates.ts'
import { certificateIn } from '#server/outside/signature.ts'
import { byAction, keepUpload, page, pagePicture, pagesIn } from './documents.ts'

const upload = (firm: Firm, id: Sent | undefined) => storedFile(firm, textOf(id))

const newDocumentNote = (id: Sent | undefined) => `document to sign ${textOf(id)}`

const getNewDoc = takes(['id', 'rz', 'color', 'to_pdf', 'add_stamp', 'pages', 'cert'], ({ fields, firm }) => {
  const file = upload(firm, fields.id)
  const { subject, serialNumber } = recordOf(fields.cert)
  const stamp = [
    'Документ подписан электронной подписью',
    textOf(recordOf(subject).name),
    textOf(serialNumber),
  ]
  const boxes = isTicked(fields.add_stamp) ? recordOf(fields.pages) : {}
  const bytes = pdfOfPages(
    pagesIn(file).map((page, index) => (boxes[index + 1] ? stamped(page, stamp) : page)),
  )
  const name = `${parse(file.name).name}.pdf`
  firm.writeNote(newDocumentNote(fields.id), firm.files.keep(name, bytes))
  return new FileReply(name, bytes)
})

/** There is no time-stamp service here: an "enhanced" signature is the one that was sent, once it has been checked. */
const sign = takes(['sign', 'id', 'rz', 'cert', 'zip', 'name', 'master'], ({ fields, firm }) => {
  const [sent = ''] = listOf(fields.sign)
  const signature = Buffer.from(sent, 'base64')
  const { name, bytes } = upload(firm, fields.zip ? String(firm.note(newDocumentNote(fields.id))) : fields.id)
  const signer = certificateIn(signature)
  if (!signer || !isSignatureOf(signature, signer, bytes))
    throw new Refusal(200, { title: 'Подпись не подходит к документу' })
  if (!fields.zip) return { newSign: sent }
  return {
    file: firm.files.keep(`${parse(name).name}.zip`, zip({ [name]: bytes, [`${name}.sig`]: signature })),
  }
})

const checkSgn = takes(['id'], ({ fields, files: [file], firm }) => {
  const signer = file && certificateIn(file.bytes)
  if (!file || !signer) return { res: [] }
  const { subject, issuer, serialNumber, validFrom, validTo } = signer
  const { CN: Name, C, S: Region, L: City, STREET: Address, SN: SurName, G: GivenName, T: Post } = subject
  const cert = {
    IsValid: isSignatureOf(file.bytes, signer, upload(firm, fields.id).bytes),
    Cade: 'CADES_BES',
    Subject: { Name, C, Region, City, Address, SurName, GivenName, Post },
    SerialNumber: serialNumber.toUpperCase(),
    Issuer: { Name: issuer.CN },
    ValidFrom: validFrom.toLocaleDateString('ru'),
    ValidTo: validTo.toLocaleDateString('ru'),
  }
  return { res: [{ cert }] }
})

const download = takes(['id', 'file'], ({ fields, firm }) => upload(firm, fields.file))

export default defineModule({
  everybodyMay: 'all',
  handlers: {
    'system/etp_sign': byAction({
      new: takes([], (call) => keepUpload(call)),
      checkFile: takes([], (call) => keepUpload(call)),
      info: takes(['sid', 'rz', 'id', 'name', 'inPDF'], ({ fields, firm }) => ({
        pages: Object.fromEntries(
          pagesIn(upload(firm, fields.id)).map((_, index) => [
            index + 1,
            { width: page.width, height: page.height },
          ]),
        ),
      })),
      img: takes(['id', 'page'], ({ fields, firm }) => ({
        width: page.mw,
        height: page.mh,
        data: pagePicture(upload(firm, fields.id), numberOf(fields.page)),
      })),
      getNewDoc,
      sign,
      checkSgn,
      download,
    }),
  },
})
