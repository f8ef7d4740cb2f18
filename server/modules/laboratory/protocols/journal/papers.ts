/*
 * Composes the title and text blocks of a protocol or its act, which the printing code then turns
 * into a file.
 */
import { type Block, type Call, russianDate } from '#server/authoring.ts'
import { publicAddress } from '../../../getinfo/codes.ts'
import { Status } from '../../codes.ts'
import { actText, protocolText } from '../printed/document.ts'
import { refusal } from '../protocols.ts'
import { journalRow } from './list.ts'

export type Paper = 'prot' | 'act'

/** The title and the text of a protocol or of its act. */
export function paperOf({ firm, origin }: Pick<Call, 'firm' | 'origin'>, id: number, paper: Paper) {
  const { status, prnum = '', pdate = '' } = journalRow(firm, id)
  // An unknown id also ends here: its row has an empty status, and Number('') is 0.
  if (!Number(status)) throw refusal(`Протокол ${id} еще не заполнен`)
  const isIssued = Number(status) >= Status.approved
  const title = `${paper === 'prot' ? 'Протокол' : 'Акт'} ${isIssued ? `№ ${prnum}` : `(проект ${id})`}`
  const text: Block[] = [
    { heading: isIssued ? `${title} от ${russianDate(pdate)}` : title, level: 1 },
    `Проверить документ: ${publicAddress(origin, 'pr', id)}`,
    ...(paper === 'prot' ? protocolText(firm, id) : actText(firm, id)),
  ]
  // The title serves as a file name, so "12/3" becomes "12-3" there, while the heading keeps the
  // slash.
  return { title: title.replaceAll('/', '-'), text }
}
