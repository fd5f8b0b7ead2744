/*
 * Takes users' submissions with pictures, keeps them as `reviewInfo` records and lets the staff
 * decide on them. A submission starts as `inReview`. The desk queue then moves it to accepted or
 * refused, and accepting it also finishes the matching point task. The newest record of a user and
 * type decides whether they may submit again, so a new attempt after a refusal is a new record
 * beside the old one.
 */
import type { ReviewInfo, User } from '@domain/records'
import type { Area } from '../../api'
import { tasks as allTasks, submissionStates, submissionTypes, taskIds } from '@domain/money/tasks'
import { Refusal, requireOwn } from '../../refusals'

declare module '../../store' {
  interface Kinds {
    reviewInfo: ReviewInfo
  }
}

/** Tasks that the staff review, by the `type` of the submission. */
const taskOfType: Record<number, number> = {
  [submissionTypes.appStoreReview]: taskIds.reviewApp,
  [submissionTypes.experience]: taskIds.describeExperience,
}

/** App reviews and experience reports, which earn points when the staff have accepted them. */
export const reviewedTasks: Area = ({ get, post }, { desk, files, messages, store, tasks }) => {
  const reviews = store.records('reviewInfo')
  // Whatever isn't the experience type, a missing value included, counts as an app review, so the
  // lookup in `taskOfType` always finds a task.
  const typeOf = (type: number): ReviewInfo['type'] =>
    type === submissionTypes.experience ? type : submissionTypes.appStoreReview
  const last = (user: User, type: ReviewInfo['type']) => reviews.first({ userId: user.id, type }, { latestFirst: true })

  /** How many users have done a task, and the points that they got. */
  const shown = (taskId: number) => {
    // The sum is the number of finish records times the points that the task is worth now. With 12
    // records and 50 points it is 600, and an unknown task gives 0.
    const successNum = store.records('taskUserFinish').count({ taskId })
    return { successNum, integralSum: successNum * (allTasks.find(({ id }) => id === taskId)?.integral ?? 0) }
  }
  get('app/taskuserfinish/getShowNum/:id', ({ params }) => shown(Number(params.id)))

  get('app/user/reviewinfo/getSubmitLast', ({ user, query }) => {
    const { successNum: count, integralSum: sum } = shown(taskOfType[typeOf(query.type)])
    return { infoEntity: last(user, typeOf(query.type)) ?? null, count, sum }
  })

  // This call only lets users confirm that they have seen the result of a review.
  post('app/user/reviewinfo/update', ({ user, body }) => void reviews.update(requireOwn(reviews.get(body.id), user).id, { promptFlag: 1 }))

  post('app/user/reviewinfo/submitReview', ({ user, body }) => {
    const type = typeOf(body.type)
    const before = last(user, type)
    // Only a refused submission may be followed by another. The message relies on `inReview` being
    // 0: a state other than 0 that gets here means accepted.
    if (before && before.state !== submissionStates.refused)
      throw new Refusal(before.state ? '您已完成此任务' : '正在审核中，请耐心等待')
    const { content } = body
    if (type === submissionTypes.experience && !content)
      throw new Refusal('请写下您的使用体验')
    // Only the first 9 pictures count, and those that `files.find` doesn't return for this user
    // are dropped silently. Of 11 links with 2 unknown among the first 9, 7 are kept.
    const images = body.images.slice(0, 9).flatMap(url => files.find(url, user)?.url ?? [])
    if (!images.length)
      throw new Refusal('请上传图片')
    reviews.insert({ userId: user.id, type, content, images, state: submissionStates.inReview, auditReason: '', promptFlag: 0 })
  })

  desk.queues.push({
    title: '积分任务审核',
    waiting: (byId, limit) => reviews.find({ state: submissionStates.inReview, ...byId }, limit)
      .map(({ id, type, content, images }) => ({
        id,
        title: type === submissionTypes.appStoreReview ? '评价APP' : '撰写使用体验',
        details: [content, ...images.map(url => `/file/images/${url}`)].join('\n'),
      })),
    choices: ['通过', '不通过'],
    decide(id, choice, remark) {
      const passed = choice === '通过'
      // The updated record supplies the user and the type, which the points and the message below
      // need.
      const { userId, type } = reviews.update(id, {
        state: passed ? submissionStates.accepted : submissionStates.refused,
        auditReason: passed ? '' : remark || '描述与Velto简历严重不符',
      })
      if (passed)
        tasks.finish({ id: userId }, taskOfType[type])
      messages.notify(
        userId,
        passed ? '积分任务已通过' : '积分任务未通过',
        passed ? '积分已到账。' : remark || '请按要求修改后重新提交。',
        `/pages/user/purse/reviewIntegral?type=${type === submissionTypes.appStoreReview ? 'review' : 'experience'}`,
      )
    },
  })
}
