/*
 * Checks that differently written phone numbers and nicknames lead to the expected link addresses,
 * and that a Russian number is shown in groups.
 */
import { expect, test } from '@playwright/test'
import { formatPhone, phoneLink, telegramLink, whatsappLink } from './contacts.ts'

test('contacts are linked however they are stored', () => {
  // The address is the third value in the template of `link`, after icon and label, so reordering
  // that template breaks this index. A plain string means that no link was made.
  const addressOf = (link: ReturnType<typeof phoneLink>) => (typeof link === 'string' ? '' : link.values[2])
  const cases: [ReturnType<typeof phoneLink>, string][] = [
    [phoneLink('8 916 123-45-67'), 'tel:+79161234567'],
    [phoneLink('+7 (916) 123-45-67'), 'tel:+79161234567'],
    [phoneLink('916 123-45-67'), 'tel:+79161234567'],
    [phoneLink('375291234567'), 'tel:+375291234567'],
    [phoneLink('+372 512 3456'), 'tel:+3725123456'],
    [phoneLink('(495) 123-45-67 доб. 12'), 'tel:+74951234567'],
    [phoneLink('+375 29 123-45-67, 8 916 123-45-67'), 'tel:+375291234567'],
    [phoneLink('8 916 123-45-67 8 903 765-43-21'), 'tel:+79161234567'],
    [whatsappLink('89161234567'), 'whatsapp://send?phone=79161234567'],
    [telegramLink('@petrov'), 'https://t.me/petrov'],
  ]
  for (const [link, address] of cases) expect(addressOf(link)).toBe(address)
  expect(formatPhone('89161234567')).toBe('+7 916 123 4567')
})
