import type { Step } from '.'
import { correct } from './correct'

/** Corrects articles that advised undergraduates to take exams for which they need a degree or a job offer. */
export const change: Step = services => correct(services, 'articleInfo', {
  '提前批和注会考试撞在一起': '提前批开始',
  '八月就开放网申，而注册会计师考试通常也在八月下旬。我的办法是考前两周': '八月就开放网申。注册会计师考试通常也在八月下旬，不过要有大专以上文凭，本科生最早在毕业那年四月报名、八月考。已经有文凭、两样撞在一起的，考前两周',
  '我只过了一门，排了张': '我还没毕业，一门都不能考，排了张',
  '从业的水平评价测试可以在校时考，花的时间不多。': '从业的水平评价测试，本科生一般要等毕业，或者先拿到证券公司的录用通知才能报名，以当年的公告为准。',
})
