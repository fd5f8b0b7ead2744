import type { VeltoProjectInfo, VeltoProjectTerm } from '@domain/records'
import { yuan } from '@domain/money/orders'
import { lastDay } from '@domain/projects/applications'
import { projectFee } from '@domain/projects/prices'
import { dotted } from '../filters'
import { session } from '../session'

/** The days of a term, or its first one where nobody has said how long it lasts. */
export const termDays = (
  { gmtStart }: Pick<VeltoProjectTerm, 'gmtStart'>,
  { projectDays }: Partial<Pick<VeltoProjectInfo, 'projectDays'>>,
) => dotted(gmtStart) + (projectDays ? ` 至 ${dotted(lastDay(gmtStart, projectDays))}` : ' 开始')

/** What it costs this user. */
export const priceText = ({ price }: Pick<VeltoProjectTerm, 'price'>) => price ? `¥${yuan(projectFee(price, session.user))}` : '免费'
