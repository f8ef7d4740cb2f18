/*
 * Hands the number `actual` to the badge `mt_complaints`.
 */
import { badgeChange } from '#lib/data/badges.ts'

export const complaints_info = ({ actual }: { actual: number }) => badgeChange('mt_complaints', actual)
