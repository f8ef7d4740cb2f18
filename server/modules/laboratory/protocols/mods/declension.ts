import { takes, textOf } from '#server/authoring.ts'

/** The first ending that fits is replaced. */
const genitives: [ending: RegExp, genitive: string][] = [
  [/ие$/, 'их'],
  [/ые$/, 'ых'],
  [/ия$/, 'ий'],
  [/ая$/, 'ой'],
  [/([гкхжчшщ])а$/, '$1и'],
  [/а$/, 'ы'],
  [/([бвгджзклмнпрстфхцчшщ])$/, '$1а'],
]

function inGenitive(word: string): string {
  const rule = genitives.find(([ending]) => ending.test(word))
  return rule ? word.replace(...rule) : word
}

/** Puts the head of a name, and what follows after «и их», into the genitive. */
export const morphos = takes(['word', 'p'], ({ fields }) => {
  const words = textOf(fields.word).toLowerCase().split(' ')
  const isHead = (place: number) =>
    place === 0 || words[place - 1] === 'их' || /[аы][яе]$/.test(words[place - 1]!)
  return { res: words.map((word, place) => (isHead(place) ? inGenitive(word) : word)).join(' ') }
})
