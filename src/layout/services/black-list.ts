import { ask } from '../../lib/dialog/question.ts'
import { openGrids } from '../../lib/form/grids.ts'
import { post } from '../../lib/server/request.ts'

/** Asks for a telephone number that is not to be put through any more. */
export async function blackListNumber(number = ''): Promise<void> {
  const answer = await ask({
    title: 'Заблокировать номер: ',
    inputs: [{ name: 'phone', type: 'tel', value: number, attributes: { 'aria-label': 'Номер' } }],
    buttons: [
      { id: 'block', label: 'Заблокировать', icon: 'fas fa-plus' },
      { id: 'cancel', label: 'Отмена', icon: 'fas fa-times' },
    ],
    outside: false,
  })
  if (answer?.button !== 'block') return
  const { rows } = await post('system/ats/blacklist', { action: 'add', phone: answer.values.phone })
  if (rows) openGrids.get('MyATSBlackList')?.takeRows(rows)
}
