import type { Step } from '.'
import { maskedName } from '@domain/people/maskedName'

/** Rewards for friends who registered named them in full. Numbers were masked already. */
export const change: Step = ({ earnings }) =>
  earnings.incomes.find({ serviceType: 1 }).filter(({ serviceName }) => !serviceName.includes('****')).forEach(income =>
    earnings.incomes.updateQuietly(income, { serviceName: maskedName(income.serviceName) }))
