import type { Area } from '../../api'

export const pointTasks: Area = ({ get }, { points, tasks }) => {
  get('app/taskuserfinish/getIntegralDetail', ({ user }) => ({ taskScore: points.balance(user) }))

  get('app/taskinfo/selectByParams', ({ user }) => {
    const list = tasks.list(user)
    return { list, filterList: list.filter(task => !task.ifComplete), completeNum: list.filter(task => task.ifComplete).length, dayTaskNum: list.length }
  })

  get('app/taskuserfinish/selTaskAndOperation/:id', ({ user, params }) => tasks.report(user, Number(params.id)))

  // Only the device knows that something was shared: each kind counts once a day.
  get('app/taskuserfinish/taskShare/:id', ({ user, params }) => ({ insert: ['16', '17'].includes(params.id) && tasks.finish(user, Number(params.id)) }))
  get('app/taskuserfinish/templateShareIntegral', ({ user }) => ({ insert: tasks.finish(user, 18) }))
}
