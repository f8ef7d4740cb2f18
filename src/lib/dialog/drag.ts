const ownWork = 'button, a, input, select, textarea'

const between = (value: number, one: number, other: number) =>
  Math.max(Math.min(one, other), Math.min(value, Math.max(one, other)))

/** Makes an element movable by a part of it, such as its header, within the window or another element. */
export function movable(
  element: HTMLElement,
  handle: string,
  { region = document.documentElement, signal }: { region?: Element; signal?: AbortSignal } = {},
): void {
  const moved = { x: 0, y: 0 }

  function start(event: PointerEvent) {
    if (!(event.target instanceof Element) || event.target.closest(ownWork) || !event.target.closest(handle))
      return
    event.preventDefault()
    const from = { x: event.clientX - moved.x, y: event.clientY - moved.y }
    const own = element.getBoundingClientRect()
    const room = region === document.documentElement ? windowRoom() : region.getBoundingClientRect()
    const { x, y } = { ...moved }
    const dragging = new AbortController()
    const move = ({ clientX, clientY }: PointerEvent) => {
      moved.x = between(clientX - from.x, x + room.left - own.left, x + room.right - own.right)
      moved.y = between(clientY - from.y, y + room.top - own.top, y + room.bottom - own.bottom)
      element.style.translate = `${moved.x}px ${moved.y}px`
    }
    document.addEventListener('pointermove', move, { signal: dragging.signal })
    document.addEventListener('pointerup', () => dragging.abort(), { signal: dragging.signal })
  }

  element.addEventListener('pointerdown', start, { signal })
}

const windowRoom = () => new DOMRect(0, 0, window.innerWidth, window.innerHeight)
