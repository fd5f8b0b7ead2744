import type { ReviewInfo, User } from '@domain/records'
import type { Area } from '../../api'
import { tasks as allTasks } from '@domain/money/tasks'
import { own, Refusal } from '../../refusals'

declare module '../../store' {
  interface Kinds {
    reviewInfo: ReviewInfo
  }
}

/** The tasks that a person looks at, by the `type` of what is sent in. */
const taskIds: Record<number, number> = { 1: 20, 2: 21 }

/** Reviews of the app, and reports of how it served: they earn points once the staff have read them. */
export const reviews: Area = ({ get, post }, { desk, files, messages, store, tasks }) => {
  const reviews = store.records('reviewInfo')
  const typeOf = (type: number): ReviewInfo['type'] => type === 2 ? 2 : 1
  const last = (user: User, type: ReviewInfo['type']) => reviews.first({ userId: user.id, type }, { latestFirst: true })

  /** How many have done it, and what they have earned. */
  const shown = (taskId: number) => {
    const successNum = store.records('taskUserFinish').count({ taskId })
    return { successNum, integralSum: successNum * (allTasks.find(({ id }) => id === taskId)?.integral ?? 0) }
  }
  get('app/taskuserfinish/getShowNum/:id', ({ params }) => shown(Number(params.id)))

  get('app/user/reviewinfo/getSubmitLast', ({ user, query }) => {
    const { successNum: count, integralSum: sum } = shown(taskIds[typeOf(query.type)])
    return { infoEntity: last(user, typeOf(query.type)) ?? null, count, sum }
  })

  // What the user may say about their own entry is that they have read the answer.
  post('app/user/reviewinfo/update', ({ user, body }) => void reviews.update(own(reviews.get(body.id), user).id, { promptFlag: 1 }))

  post('app/user/reviewinfo/submitReview', ({ user, body }) => {
    const type = typeOf(body.type)
    const before = last(user, type)
    if (before && before.state !== 1)
      throw new Refusal(before.state ? '您已完成此任务' : '正在审核中，请耐心等待')
    const { content } = body
    if (type === 2 && !content)
      throw new Refusal('请写下您的使用体验')
    const images = body.images.slice(0, 9).flatMap(url => files.find(url, user)?.url ?? [])
    if (!images.length)
      throw new Refusal('请上传图片')
    reviews.insert({ userId: user.id, type, content, images, state: 0, auditReason: '', promptFlag: 0 })
  })

  desk.queues.push({
    title: '积分任务审核',
    waiting: (one, first) => reviews.find({ state: 0, ...one }, first).map(({ id, type, content, images }) =>
      ({ id, title: type === 1 ? '评价APP' : '撰写使用体验', details: [content, ...images.map(url => `/file/images/${url}`)].join('\n') })),
    choices: ['通过', '不通过'],
    decide(id, choice, remark) {
      const passed = choice === '通过'
      const { userId, type } = reviews.update(id, { state: passed ? 2 : 1, auditReason: passed ? '' : remark || '描述与Velto简历严重不符' })
      if (passed)
        tasks.finish({ id: userId }, taskIds[type])
      messages.notify(
        userId,
        passed ? '积分任务已通过' : '积分任务未通过',
        passed ? '积分已到账。' : remark || '请按要求修改后重新提交。',
        `/pages/user/purse/reviewIntegral?type=${type === 1 ? 'review' : 'experience'}`,
      )
    },
  })
}
