/** Shows in an element that its content is loading. Returns the function that ends it. */
export function loadingIn(element: HTMLElement): () => void {
  if (!element.classList.contains('loading')) {
    element.classList.add('loading')
    const picture = document.querySelector('.loader-overlay > *')?.cloneNode(true)
    if (picture instanceof HTMLElement) {
      picture.classList.add('loadingSVG')
      element.prepend(picture)
    }
  }
  return () => endLoading(element)
}

export function endLoading(element: HTMLElement): void {
  element.classList.remove('loading')
  element.querySelector(':scope > .loadingSVG')?.remove()
}
