/*
 * Draws the pictures of a news item as a row of thumbnail buttons, each opening its file in a
 * dialog. The tiles are all in the page from the start, those past the sixth with the hidden
 * attribute. The last button reveals them by changing the elements directly, without a new render.
 */
import { html, nothing } from 'lit-html'
import type { StoredFile } from '#lib/form/attachments/files.ts'
import { thumbnail } from '#lib/form/attachments/thumbnail.ts'
import { openFor } from '#lib/form/dialog/dialog-form.ts'
import { withQuery } from '#lib/server/files/download.ts'

export const filesPath = 'system/news/files'

const shownAtFirst = 6

/** The pictures of a news item as tiles; a click shows one at full size. */
export function pictures({ id, title }: { id: number; title: string }, files: StoredFile[]) {
  const enlarge = ({ file, name }: StoredFile) =>
    openFor(
      {
        area: 'system/news',
        id: 'NewsPicture',
        title,
        size: 'xl',
        submit: false,
        view: () => html`${thumbnail({}, withQuery(filesPath, { id, file }), name)}`,
      },
      0,
    )
  const tile = (picture: StoredFile, place: number) =>
    html`<button type="button" class="news-picture" title=${picture.name} ?hidden=${place >= shownAtFirst} @click=${() => enlarge(picture)}>
      ${thumbnail(picture, withQuery(filesPath, { id, file: picture.file, mini: true }), picture.name)}
    </button>`
  const more = html`<button type="button" class="btn btn-sm btn-secondary" @click=${showAll}>Показать все</button>`
  // Six files give no button; with seven, the tile at place 6 is hidden and the button appears.
  return files.length
    ? html`<div class="post-row">${files.map(tile)}${files.length > shownAtFirst ? more : nothing}</div>`
    : ''
}

function showAll({ currentTarget }: Event): void {
  const button = currentTarget as HTMLElement
  // This list is static, so the tiles stay in it after losing the attribute, and tiles[0] is still
  // the first one revealed.
  const tiles = button.parentElement!.querySelectorAll<HTMLElement>('[hidden]')
  for (const tile of tiles) tile.hidden = false
  button.hidden = true
  // The button that had the focus has just been hidden, so the focus moves on to the first new
  // tile.
  tiles[0]?.focus()
}
