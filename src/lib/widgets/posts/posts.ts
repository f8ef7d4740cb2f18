import { html, nothing, type TemplateResult } from 'lit-html'
import { guard } from 'lit-html/directives/guard.js'
import { repeat } from 'lit-html/directives/repeat.js'
import { type Block, renderBlock } from '../../page/panel.ts'
import { download, withQuery } from '../../server/files/download.ts'
import { userPicture } from '../../server/files/picture.ts'
import { sanitised } from '../../text/sanitised.ts'
import './posts.css'

export interface Author {
  /** Surname. */
  fname?: string
  name?: string
  /** File name of the photo. */
  ava?: string
}

/** A news item, a wall post or a comment. */
export interface Post {
  id: number | string
  author: Author
  /** The author's card. */
  authorPage?: string
  /** By default the author's name. */
  heading?: string | TemplateResult
  time: string
  /** Markup from the server. */
  text?: string
  below?: Block
}

export const authorName = ({ fname, name }: Author) => [fname, name].filter(Boolean).join(' ')

/** Each record is rendered once, so that likes and opened galleries stay. */
export const posts = <R extends object>(records: R[], postOf: (record: R) => Post) =>
  repeat(
    records,
    (record) => record,
    (record) => guard([record], () => post(postOf(record))),
  )

function post({ id, author, authorPage, heading, time, text, below }: Post): TemplateResult {
  const name = authorName(author)
  return html`<article class="post" data-id=${id}>
    <header>
      <div><h3>${heading ?? name}</h3><time>${time}</time></div>
      <a href=${authorPage ?? nothing} title=${name}><img src=${userPicture(80, author.ava ?? '')} alt=${name} /></a>
    </header>
    <div class="post-text">${sanitised(text, { pictures: true })}</div>
    ${renderBlock(below)}
  </article>`
}

/** A download button for each file of the record `id`. */
export const fileButtons = (path: string, id: number | string, files?: { file: string; name: string }[]) =>
  files?.length
    ? html`<div class="post-row">${files.map(
        ({ file, name }) => html`<button
          type="button"
          class="btn btn-sm btn-secondary text-break"
          @click=${(event: Event) =>
            download(withQuery(path, { id, file }), { button: event.currentTarget as Element })}
        ><i class="d-status fas fa-download" aria-hidden="true"></i> ${name}</button>`,
      )}</div>`
    : ''
