/*
 * Words a job's pay from its unit, its bounds and the number of monthly salaries.
 */
import type { JobInfo } from './records'

const units = { 1: '元/小时', 2: '元/天', 3: '元/周', 4: 'K' }

/** "12-18K·14薪", "150-200元/天" or "面议". */
export function salaryText({ compensationUnit: unit, salaryMoneyLowest: from, salaryMoneyLimit: to, monthSalary }: JobInfo) {
  // Only with unit 4 do -1 and 0 have special meanings.
  if (!units[unit] || (unit === 4 && from === -1))
    return '面议'
  if (unit === 4 && from === 0)
    return '100K以上'
  return `${from}-${to ?? ''}${units[unit]}${unit === 4 && monthSalary ? `·${monthSalary}薪` : ''}`
}
