import type { TutorApplication } from '@domain/calls/tutors'
import type { Stored } from '@domain/records'
import type { Area } from '../../api'
import { firstFault } from '@domain/forms'
import { tutorApplication } from '@domain/tutors/application'
import { itemStates, unfinished } from '@domain/tutors/items'
import { tutorTypes } from '@domain/tutors/services'
import { check, Refusal } from '../../refusals'
import { shownUser } from '../../services/people/users'

declare module '../../store' {
  interface Kinds { refusedTutor: Stored & { userId: number, told: TutorApplication } }
}

/** Whoever wants to teach applies, and the staff decide. */
export const tutorApplications: Area = (
  { get, post },
  { desk, messages, profiles, roles, store, tutors, tutorWork, users },
) => {
  /** What the staff didn't accept: whoever applies again goes on from there. */
  const refused = store.records('refusedTutor')

  get('tutor/tutorinfoapply/checkIfSubmit/:userId?', ({ user }) =>
    ({ ifSubmit: !!tutors.own(user), user: shownUser(user), told: refused.first({ userId: user.id })?.told }))

  post('tutor/tutorinfoapply/tutorApplySubmit', ({ user, body }) => {
    if (tutors.own(user))
      throw new Refusal('您已完成导师信息登记！')
    check(firstFault(tutorApplication, body))
    tutors.checkName(body.tutorNameEn, { userId: user.id })
    tutors.add({ ...body, userId: user.id, photo: profiles.of(user).headImg, status: 0 })
    refused.remove({ userId: user.id })
  })

  desk.queues.push({
    title: '导师登记',
    waiting: (one, first) => tutors.records.find({ status: 0, ...one }, first).map(({ id, tutorName, ...tutor }) => ({
      id,
      title: tutorName,
      details: tutorApplication.slice(1).map(({ field, label }) => `${label}：${tutor[field as keyof typeof tutor] ?? ''}`).join('\n'),
    })),
    choices: ['通过', '不通过'],
    decide(id, choice, remark) {
      const { userId, tutorName, tutorNameEn, phoneNumber, company, position, job } = tutors.records.get(id)!
      if (choice === '通过') {
        tutors.records.update(id, { status: 1 })
      }
      else {
        refused.insert({ userId: userId!, told: { tutorName, tutorNameEn, phoneNumber, company, position, job } })
        tutors.records.remove({ id })
      }
      messages.notify(
        userId!,
        `导师登记${choice}`,
        choice === '通过' ? `欢迎加入。${remark}` : remark || '登记的信息没有通过核对，可以修改后再次提交。',
        choice === '通过' ? '/pages/tutor/rate' : '/pages/tutor/apply',
      )
    },
  })

  // Whoever wants to close their account asks for this first.
  roles.list({
    title: '在职导师',
    holders: (one, first) => tutors.records.find({ status: 1, ...one }, first),
    nameOf: ({ tutorNameEn }) => tutorNameEn,
    choice: '注销导师账号',
    end({ id }) {
      // What is done is paid only once its buyer has confirmed it.
      const isBusy = tutorWork.records.count({ tutorId: id, serviceStatus: [...unfinished, itemStates.done] })
      check(isBusy ? '这位导师还有没完成或待确认的服务，确认或取消以后才能注销' : undefined)
      tutors.records.update(id, { status: 4 })
      const text = '您不会再收到新的订单。钱包里的收益还是您的，解冻以后都能提现。'
      return { title: '导师账号已注销', text, page: '/pages/user/purse/purseIndex' }
    },
  })

  // Whoever pays more for a tutor abroad gets one.
  desk.queues.push({
    title: '海外导师',
    lookup: '导师的手机号或邮箱',
    choices: ['住在海外', '住在国内'],
    remark: '',
    ifAnytime: true,
    waiting: (one, first, sought) =>
      tutors.records
        .find({ status: 1, ...one, ...sought && { userId: users.ownerOf(sought)?.id ?? 0 } }, first)
        .map(({ id, tutorNameEn, cities, ifAbroad }) =>
          ({ id, title: tutorNameEn, details: `${tutorTypes[ifAbroad ?? 0]}，所在城市：${cities.join('、') || '未填写'}` })),
    decide: (id, choice) => void tutors.records.update(id, { ifAbroad: choice === '住在海外' ? 1 : 0 }),
  })
}
