import type { Step } from '.'
import { maskedName } from '@domain/people/maskedName'

/** Rewards for invited friends contained their full names, which are now masked. Phone numbers were masked already. */
export const change: Step = ({ earnings }) =>
  earnings.incomes.find({ serviceType: 1 }).filter(({ serviceName }) => !serviceName.includes('****')).forEach(income =>
    earnings.incomes.updateQuietly(income, { serviceName: maskedName(income.serviceName) }))
