import { whenDrawn } from '../marked.ts'

/** Markup marks a feature as new, or as still on trial, with an empty element. */
for (const [mark, text] of Object.entries({ 'beta-txt': 'Beta', 'new-txt': 'New' }))
  whenDrawn(`#${mark}, .${mark}`, (label) => label.replaceChildren(text))
