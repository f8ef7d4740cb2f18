import { post } from '../../server/request.ts'
import { openForm } from '../dialog/registry.ts'

interface LikeReply {
  action: string
  count: number
}

/** Shows on a like button whether the user likes the thing, and how many do. */
export function showLike(element: HTMLElement): void {
  const isLiked = Number(element.dataset.like) > 0
  const count = Number(element.dataset.liked)
  element.classList.toggle('w-600', isLiked)
  element.classList.toggle('text-danger', isLiked)
  const counter = element.querySelector('span')
  if (counter) counter.textContent = count > 0 ? `(${count})` : ''
}

export async function toggleLike(element: HTMLElement): Promise<void> {
  const icon = element.querySelector('.fas')
  const look = icon?.className ?? ''
  if (icon) icon.className = 'fas fa-spinner fa-spin'
  try {
    const { action, count } = await post<LikeReply>(
      'system/like',
      { id: element.dataset.id },
      { isChange: true },
    )
    element.dataset.like = action === 'add' ? '1' : '0'
    element.dataset.liked = String(count)
    showLike(element)
  } finally {
    if (icon) icon.className = look
  }
}

export async function addComment(element: HTMLElement): Promise<void> {
  const { id } = element.dataset
  if (id) await openForm('system', 'FormAddComment', 0, { presets: { id } })
}
