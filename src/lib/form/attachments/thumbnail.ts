/*
 * Fetches pictures by script and embeds them as data URLs, showing an empty string until they
 * arrive.
 */
import { html, type TemplateResult } from 'lit-html'
import { until } from 'lit-html/directives/until.js'
import { transfer } from '../../server/files/transfer.ts'
import { quietly } from '../../server/request.ts'

/**
 * Keyed by the row object: redrawing reuses the promise, while a rebuilt row fetches again. Weak
 * keys let dropped rows be freed.
 */
const pictures = new WeakMap<object, Promise<TemplateResult | undefined>>()

const readable = (data: Blob): Promise<string> =>
  new Promise((resolve) => {
    const reader = new FileReader()
    reader.onload = () => resolve(String(reader.result))
    reader.readAsDataURL(data)
  })

async function fetchPicture(path: string, alt: string): Promise<TemplateResult | undefined> {
  const received = await quietly(transfer(path))
  // If nothing was received, the result is undefined and no image is drawn.
  return received && html`<img class="attachment-picture" src=${await readable(received.data)} alt=${alt} />`
}

/** The small picture of a file, which the server gives to signed-in users only; it is fetched once. */
export function thumbnail(file: object, path: string, alt = '') {
  const picture = pictures.get(file) ?? fetchPicture(path, alt)
  pictures.set(file, picture)
  return until(picture, '')
}
