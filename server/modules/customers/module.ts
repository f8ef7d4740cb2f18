import { defineModule } from '../../authoring.ts'
import { counterparties } from './counterparties.ts'
import { employees } from './employees.ts'

export default defineModule({ entities: [counterparties, employees] })
