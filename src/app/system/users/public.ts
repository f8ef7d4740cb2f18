export { dateBadge, validity } from './profile/panels/date-badge.ts'
export { instrumentList } from './profile/panels/instruments.ts'
