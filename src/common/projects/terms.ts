import type { VeltoProjectInfo, VeltoProjectTerm } from '@domain/records'
import { yuan } from '@domain/money/orders'
import { lastDay } from '@domain/projects/applications'
import { projectFee } from '@domain/projects/prices'
import { dotted } from '../filters'
import { session } from '../session'

/** The days of a term. */
export const termDays = ({ gmtStart }: Pick<VeltoProjectTerm, 'gmtStart'>, { projectDays }: Pick<VeltoProjectInfo, 'projectDays'>) =>
  `${dotted(gmtStart)} 至 ${dotted(lastDay(gmtStart, projectDays))}`

/** What it costs this user. */
export const priceText = ({ price }: Pick<VeltoProjectTerm, 'price'>) => price ? `¥${yuan(projectFee(price, session.user))}` : '免费'
