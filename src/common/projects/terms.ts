import type { VeltoProjectInfo, VeltoProjectTerm } from '@domain/records'
import { yuan } from '@domain/money/orders'
import { projectFee } from '@domain/projects/prices'
import { lastDay } from '@domain/projects/projectApplications'
import { dottedDate } from '../filters'
import { session } from '../session'

/** The first and the last day of one run of a project, or only the first day if the project's length is unknown. */
export const termDays = (
  { gmtStart }: Pick<VeltoProjectTerm, 'gmtStart'>,
  { projectDays }: Partial<Pick<VeltoProjectInfo, 'projectDays'>>,
) => dottedDate(gmtStart) + (projectDays ? ` 至 ${dottedDate(lastDay(gmtStart, projectDays))}` : ' 开始')

/** The price of one run of a project for the current user. */
export const priceText = ({ price }: Pick<VeltoProjectTerm, 'price'>) => price ? `¥${yuan(projectFee(price, session.user))}` : '免费'
