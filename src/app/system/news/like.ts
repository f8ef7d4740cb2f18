import { html } from 'lit-html'
import { ref } from 'lit-html/directives/ref.js'
import { showLike } from '#lib/form/markup/comments.ts'

export interface Liked {
  /** How many people like it. */
  like?: number
  iLike?: boolean | number
}

const showState = (element?: Element) => element instanceof HTMLElement && showLike(element)

/** `name` is what the like service knows the thing by, such as `news-7`. */
export const likeButton = (name: string, { like, iLike }: Liked, icon: string, label = '') =>
  html`<button
    type="button"
    class="btn btn-sm like ms-auto"
    title="Нравится"
    data-id=${name}
    data-like=${iLike ? 1 : 0}
    data-liked=${like ?? 0}
    ${ref(showState)}
  ><i class=${icon} aria-hidden="true"></i> ${label} <span></span></button>`
