import { pageInit } from '../../marked.ts'
import '../../widgets/material.ts'
import '../../widgets/month-input.ts'
import '../../widgets/select/local-select.ts'
import '../../widgets/swapped-panels.ts'
import '../../widgets/text-area.ts'
import '../../widgets/suggest/tips.ts'
import { followTooltips } from '../../widgets/tooltip.ts'
import '../../widgets/wide-tables.ts'
import './upload-button.ts'

/** What the marks of forms and pages stand for. It comes with the first session: signing in needs none of it. */
followTooltips()
pageInit()
