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

/** The marks of forms and pages. Loaded with the first session, because signing in needs none of them. */
followTooltips()
pageInit()
