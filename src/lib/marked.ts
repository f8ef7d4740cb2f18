/** Set-up for elements that markup marks with a selector; runs once for each element. */
interface SetUp {
  selector: string
  act: (element: HTMLElement) => void
  done: WeakSet<Element>
}

const setUps: SetUp[] = []

export function whenDrawn(selector: string, act: (element: HTMLElement) => void): void {
  setUps.push({ selector, act, done: new WeakSet() })
}

/** Sets up the marked elements; runs whenever a page, a dialog or other markup was rendered. */
export function pageInit(root: ParentNode = document): void {
  for (const { selector, act, done } of setUps)
    for (const element of root.querySelectorAll<HTMLElement>(selector))
      if (!done.has(element) && !element.closest('.outside-markup')) {
        done.add(element)
        act(element)
      }
}
