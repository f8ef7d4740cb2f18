export { liftStatuses, Status } from '../codes.ts'
