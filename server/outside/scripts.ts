import { readFileSync } from 'node:fs'

/** A script of the folder `browser`, which runs in the page. */
export const scriptNamed = (name: string) => readFileSync(new URL(`browser/${name}`, import.meta.url), 'utf8')
