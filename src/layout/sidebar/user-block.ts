/*
 * Renders the user's picture, name and position, and holds the flag that shuts this block. The
 * flag lives in memory only, so after a reload the block is shown again.
 */
import { html } from 'lit-html'
import { redrawFrame } from '#lib/page/frame.ts'
import { session } from '#lib/session/session.ts'

let isShown = true

export const isUserBlockShown = () => isShown

export function toggleUserBlock(): void {
  isShown = !isShown
  // The flag changes nothing on the page by itself; the block and its menu button read it when
  // they are next drawn.
  redrawFrame()
}

/**
 * In that folder 'a.jpg' is requested as '48_a.jpg'; elsewhere the name is left as it is.
 */
const small = (folder: string) => (folder.includes('/images/users/') ? '48_' : '')

export const userPicture = ({ avaHref, ava } = session.user) =>
  html`<img class="user-picture" src="${avaHref}${small(avaHref)}${ava}" alt="" />`

/** The signed-in user, at the top of the side bar. */
export const userBlock = () => html`<div class="sidebar-top ${isShown ? '' : 'is-shut'}">
  ${userPicture()}
  <div class="user-lines">
    <span class="user-name">${session.user.fname} ${session.user.name}</span>
    <span class="user-position">${session.user.funct}</span>
  </div>
</div>`
