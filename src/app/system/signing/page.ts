/*
 * Puts the three signing tools on one page as tabs. Opening a tab appends an empty panel to its
 * pane and hands that element and the visit to the tool's start function, which draws everything
 * inside.
 */
import type { Page } from '#lib/page/page.ts'
import type { Tab } from '#lib/page/tabs.ts'
import type { Visit } from '#lib/visit.ts'
import { ScanTool } from './scan/tool.ts'
import { SignTool } from './sign/tool.ts'
import { verifyTool } from './verify.ts'
import './signing.css'

const tool = (id: string, title: string, start: (element: HTMLElement, visit: Visit) => unknown): Tab => ({
  id,
  title,
  once: true,
  show(visit, pane) {
    const content = Object.assign(document.createElement('div'), { className: 'panel signing-tool' })
    pane.append(content)
    // The panel is already in the pane when the tool starts.
    start(content, visit)
  },
})

export default {
  tabs: [
    tool('list-sign', 'Подписать документ', (element, visit) => new SignTool(element, visit)),
    tool('list-check', 'Проверить подпись', verifyTool),
    tool('list-scan', 'Имитация скана', (element, visit) => new ScanTool(element, visit)),
  ],
} satisfies Page
