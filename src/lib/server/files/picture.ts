import { assetAddress, GConf } from '../../config.ts'

/** The address of a staff member's picture, 48 or 80 pixels wide; without a file the default one. */
export const userPicture = (size: number | string, file = ''): string =>
  file.indexOf('.') > 0 ? `${GConf.server}images/users/${size}_${file}` : assetAddress('images/ava.png')
