import type { Step } from '.'
import { correct } from './correct'

/** Samples of courses promise no tool on a web page, and answers only where there is something to be worked out. */
export const change: Step = services => correct(services, 'course', {
  '装不上的同学可以用网页版。': '要装在电脑上，课程资料里写着怎么装。',
  '每课附一道练习和答案。': '每课附一个练习，出了题的都有答案。',
})
