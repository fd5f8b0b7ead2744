import type { Step } from '.'
import { correct } from './correct'

/** Corrects dangerous advice in sample answers, also in the copies that users have already received. */
export const change: Step = services => (['interviewMockInfo', 'generatedInterview'] as const).forEach(kind => correct(services, kind, {
  '把局部风机往前移三十米，风筒漏的地方补好': '把风筒接长，出口离工作面不超过十米，漏的地方补好',
  '拉一台小发电机过去，十分钟就能响': '拉一台小发电机过去，放在屋外，十分钟就能响',
  '我把家里坏掉的台灯拆开': '我把家里坏掉的台灯拔了插头再拆开',
}))
