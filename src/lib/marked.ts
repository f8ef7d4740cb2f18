/** Set-up of marked elements: markup marks an element, and what belongs to the mark runs once for it. */
interface SetUp {
  selector: string
  act: (element: HTMLElement) => void
  done: WeakSet<Element>
}

const setUps: SetUp[] = []

export function whenDrawn(selector: string, act: (element: HTMLElement) => void): void {
  setUps.push({ selector, act, done: new WeakSet() })
}

/** Sets up what is marked; runs after a page, a dialog or another piece of markup has been drawn. */
export function pageInit(root: ParentNode = document): void {
  for (const { selector, act, done } of setUps)
    for (const element of root.querySelectorAll<HTMLElement>(selector))
      if (!done.has(element) && !element.closest('.outside-markup')) {
        done.add(element)
        act(element)
      }
}
