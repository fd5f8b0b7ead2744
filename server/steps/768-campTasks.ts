import type { Step } from '.'
import { correct } from './correct'

/** A sample camp promised a new task every morning at nine. All its tasks are available from the first day on. */
export const change: Step = (services) => {
  correct(services, 'jobTrainingCamp', { '每天09:00发任务': '每天一件任务' })
  correct(services, 'evaluation', { 买到每天早上九点有件事可做: '买到每天有件事可做' })
}
