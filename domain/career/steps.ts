import type { CareerPlan } from '../records'

/** Values of `status` in career plans. */
export const planStates = {
  inProgress: 0,
  /** The user has done all steps before the report. */
  done: 1,
  /** The report is unlocked. */
  unlocked: 2,
  /** The report is written. */
  written: 3,
} as const

/** The steps of a career plan. `skipMessage` is shown to users who try to open a later step first. */
export const careerSteps = [
  { name: '简历', page: '/pages/career/cv', skipMessage: '请先完成个人简历评估！' },
  { name: '兴趣', page: '/pages/career/interest', skipMessage: '请先完成职业兴趣探索！' },
  { name: '专业', page: '/pages/career/major', skipMessage: '请先完成专业探索！' },
  { name: '行业', page: '/pages/career/industry', skipMessage: '请先完成行业探索！' },
  { name: '职位', page: '/pages/career/job', skipMessage: '请先完成职位探索！' },
  { name: '目标', page: '/pages/career/goal', skipMessage: '请先完成设定生涯目标！' },
  { name: '补充', page: '/pages/career/supplement', skipMessage: '请先完成职规赛补充信息！' },
  { name: '报告', page: '/pages/career/report', skipMessage: '请先完成报告解锁！' },
  { name: '导出', page: '/pages/career/export', skipMessage: '' },
] as const

/** Whether each of the first seven steps is done. */
const isStepDone: ((plan: CareerPlan) => boolean)[] = [
  plan => !!plan.cvId,
  plan => !!plan.personalityId,
  plan => plan.ifMajorExplore === 1,
  plan => plan.ifIndustryExplore === 1,
  plan => plan.ifJobExplore === 1,
  plan => !!(plan.linkJobLinkId && plan.linkIndustryLinkId && plan.linkMajorLinkId),
  plan => plan.ifSkipSupp !== 0,
]

/**
 * How far the user has got with a career plan. `lastDone` and `lastOpen` are indexes of `careerSteps`: the last step
 * that is done (-1 for none), and the last one that can be opened. The user continues at `page`.
 */
export function planSteps(plan: CareerPlan) {
  if (plan.status >= planStates.unlocked)
    return { lastDone: 7, lastOpen: 8, page: careerSteps[7].page }
  const next = isStepDone.findIndex(isDone => !isDone(plan))
  return next < 0
    ? { lastDone: 6, lastOpen: 7, page: '/pages/career/reportLock' }
    : { lastDone: next - 1, lastOpen: next, page: careerSteps[next].page }
}

/** The address of a step's page. For a locked report, it is the page on which users unlock the report. */
export const stepPage = (step: number, { status }: Pick<CareerPlan, 'status'>) =>
  step === 7 && status < planStates.unlocked ? '/pages/career/reportLock' : careerSteps[step].page
