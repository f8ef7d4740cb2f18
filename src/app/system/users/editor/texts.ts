/** Russian letters as ICAO Doc 9303 writes them. */
const russian = 'абвгдеёжзийклмнопрстуфхцчшщъыьэюя'
const latin = 'a,b,v,g,d,e,e,zh,z,i,i,k,l,m,n,o,p,r,s,t,u,f,kh,ts,ch,sh,shch,ie,y,,e,iu,ia'.split(',')

/** A text as a login: small Latin letters and digits only. */
export const translit = (text: string): string =>
  text
    .toLowerCase()
    .replace(/[а-яё]/g, (letter) => latin[russian.indexOf(letter)] ?? '')
    .replace(/[^a-z0-9]/g, '')

/** An insurance number, or its beginning, as 999-999-999 99. */
export function maskedSnils(typed: string): string {
  const digits = typed.replace(/\D/g, '').slice(0, 11)
  const groups = digits.slice(0, 9).match(/.{1,3}/g) ?? []
  return `${groups.join('-')} ${digits.slice(9)}`.trim()
}
