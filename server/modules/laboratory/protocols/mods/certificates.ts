/*
 * Builds a fixed list of sample certificates and searches it by number. The first product is
 * repeated at the end with a `checkDate`, so two entries share its name but differ in number.
 */
import { takes, textOf } from '#server/authoring.ts'
import { sampleDay } from '#server/samples/days.ts'

/**
 * The order carries meaning: `devices` in the sample assessments takes the entry at a device's
 * number minus one.
 */
const products = [
  ['Замок двери шахты автоматический', 'ООО «Лифтовая арматура»', 'РОССИЯ'],
  ['Ограничитель скорости центробежный', 'ООО «Приводы и ограничители»', 'РОССИЯ'],
  ['Ограничитель скорости противовеса', 'ОАО «Подъёммаш»', 'БЕЛАРУСЬ'],
  ['Ловители плавного торможения', 'ОАО «Подъёммаш»', 'БЕЛАРУСЬ'],
  ['Ловители резкого торможения', 'АО «Завод узлов безопасности»', 'Российская Федерация'],
  ['Буфер гидравлический', 'АО «Завод узлов безопасности»', 'Российская Федерация'],
  ['Буфер полиуретановый', 'ООО «Лифтовая арматура»', 'РОССИЯ'],
  ['Клапан разрывной', 'ООО «Гидропривод-Лифт»', ''],
] as const

/** One for each safety device, and one that was withdrawn. */
export const certificates = [...products, products[0]].map(
  ([productFullName, manufacterName, productOrig], place) => ({
    number: `ЕАЭС RU С-RU.ЛФ01.В.00${101 + place * 7}/23`,
    productFullName,
    manufacterName,
    productOrig,
    date: sampleDay(-900 + place * 30),
    endDate: sampleDay(925 + place * 30),
    checkDate: place < products.length ? null : sampleDay(-40),
  }),
)

/**
 * Finds a part of the number in upper or lower case; an empty query matches every certificate.
 */
export const fsaCertificates = takes(['q', 'pid'], ({ fields }) =>
  certificates.filter(({ number }) => number.toLowerCase().includes(textOf(fields.q).toLowerCase())),
)
