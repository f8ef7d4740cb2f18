import { covers } from './session.ts'

/** Greys out every element whose access key the user's rights do not cover. */
export function GAccessClears(root: ParentNode = document): void {
  for (const marked of root.querySelectorAll('[gac]'))
    marked.classList.toggle('nonUAccess', !covers(marked.getAttribute('gac')))
}
