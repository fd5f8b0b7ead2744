/*
 * Answers the client's calls about point tasks: the balance, the task lists with their progress,
 * and the finishing of share tasks. The handlers keep no state of their own and leave the work to
 * `points` and `tasks`.
 */
import type { Area } from '../../api'
import { taskIds, taskTabs } from '@domain/money/tasks'
import { Refusal } from '../../refusals'

/**
 * Route parameters are strings, so the ids are converted here. As numbers they would never match
 * `params.id` in `includes`.
 */
const shareTasks = [taskIds.shareArticle, taskIds.sharePosition].map(String)

export const pointTasks: Area = ({ get, post }, { points, tasks }) => {
  get('app/taskuserfinish/getIntegralDetail', ({ user }) => ({ taskScore: points.balance(user) }))

  get('app/taskinfo/selectByParams', ({ user, query: { type = 0 } }) => {
    const list = tasks.list(user)
    const filterList = list.filter(taskTabs[type]?.includes ?? taskTabs[0].includes)
    const completeNum = filterList.filter(({ ifComplete }) => ifComplete).length
    return { list, filterList, completeNum, dayTaskNum: filterList.length }
  })

  get('app/taskinfo/selectTaskEveryDay', ({ user }) => ({ list: tasks.list(user).filter(({ daily }) => daily) }))

  get('app/taskuserfinish/selTaskAndOperation/:id', ({ user, params }) => tasks.report(user, Number(params.id)))

  // A task that isn't in the user's list counts as not complete.
  get('app/taskuserfinish/getTaskStatuToday/:id', ({ user, params }) => ({ flag: !!tasks.list(user).find(({ id }) => id === Number(params.id))?.ifComplete }))
  // Success is an empty answer. The call is refused if the report has no `taskFlag`.
  post('app/taskuserfinish/overTask', ({ user, body }) => {
    if (!tasks.report(user, Number(body.taskId)).taskFlag)
      throw new Refusal('任务还没有完成，或已领取积分')
  })

  // The server can't check whether the user has really shared the page. Each task counts once a day.
  get('app/taskuserfinish/taskShare/:id', ({ user, params }) => ({ insert: shareTasks.includes(params.id) && tasks.finish(user, Number(params.id)) }))
  get('app/taskuserfinish/templateShareIntegral', ({ user }) => ({ insert: tasks.finish(user, taskIds.shareTemplate) }))
}
