import type { CareerPlan } from '../records'

/**
 * The steps of a career plan, in their order: the page that opens each, and what is said to whoever wants to skip it.
 */
export const careerSteps = [
  { name: '简历', page: '/pages/career/cv', first: '请先完成个人简历评估！' },
  { name: '兴趣', page: '/pages/career/interest', first: '请先完成职业兴趣探索！' },
  { name: '专业', page: '/pages/career/major', first: '请先完成专业探索！' },
  { name: '行业', page: '/pages/career/industry', first: '请先完成行业探索！' },
  { name: '职位', page: '/pages/career/job', first: '请先完成职位探索！' },
  { name: '目标', page: '/pages/career/goal', first: '请先完成设定生涯目标！' },
  { name: '补充', page: '/pages/career/supplement', first: '请先完成职规赛补充信息！' },
  { name: '报告', page: '/pages/career/report', first: '请先完成报告解锁！' },
  { name: '导出', page: '/pages/career/export', first: '' },
] as const

/** Whether each of the first seven steps is done. */
const done: ((plan: CareerPlan) => boolean)[] = [
  plan => !!plan.cvId,
  plan => !!plan.personalityId,
  plan => plan.ifMajorExplore === 1,
  plan => plan.ifIndustryExplore === 1,
  plan => plan.ifJobExplore === 1,
  plan => !!(plan.linkJobLinkId && plan.linkIndustryLinkId && plan.linkMajorLinkId),
  plan => plan.ifSkipSupp !== 0,
]

/** The last step that is done, -1 for none; the latest that may be opened; and the page on which the plan goes on. */
export function planSteps(plan: CareerPlan) {
  if (plan.status >= 2)
    return { over: 7, latest: 8, page: careerSteps[7].page }
  const open = done.findIndex(isDone => !isDone(plan))
  return open < 0
    ? { over: 6, latest: 7, page: '/pages/career/reportLock' }
    : { over: open - 1, latest: open, page: careerSteps[open].page }
}

/** The page behind a step. A report that is still locked opens at its lock. */
export const stepPage = (step: number, { status }: Pick<CareerPlan, 'status'>) =>
  step === 7 && status < 2 ? '/pages/career/reportLock' : careerSteps[step].page
