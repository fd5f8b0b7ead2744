import type { Step } from '.'
import { correct } from './correct'

/** A sample course promised a web version of a tool, and answers to all exercises, which don't exist. */
export const change: Step = services => correct(services, 'course', {
  '装不上的同学可以用网页版。': '要装在电脑上，课程资料里写着怎么装。',
  '每课附一道练习和答案。': '每课附一个练习，出了题的都有答案。',
})
