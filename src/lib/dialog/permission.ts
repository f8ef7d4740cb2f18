import { phonePermission } from '../device/phone.ts'
import { tell } from './question.ts'

/** Whether the phone lets the app do something, such as `READ_EXTERNAL_STORAGE`; tells the user when it does not. */
export async function checkAppPermissionFunc(name: string): Promise<boolean> {
  const granted = await phonePermission(name)
  if (!granted) tell('error', 'Недостаточно прав!', 'Загрузка заблокирована вашим устройством')
  return granted
}
