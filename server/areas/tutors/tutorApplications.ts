import type { TutorApplication } from '@domain/calls/tutors'
import type { Stored, User } from '@domain/records'
import type { Area } from '../../api'
import { firstError } from '@domain/forms'
import { itemStates, unfinished } from '@domain/tutors/itemStates'
import { tutorTypes } from '@domain/tutors/services'
import { tutorApplication } from '@domain/tutors/tutorForms'
import { teachingStates, tutorStates } from '@domain/tutors/tutorStates'
import { Refusal, refuseIf } from '../../refusals'
import { shownUser } from '../../services/people/users'
import { renameInCourses } from './tutorOffers'

declare module '../../store' {
  interface Kinds { refusedTutor: Stored & { userId: number, told: TutorApplication } }
}

const { applied, selling, lecturing, registered, left } = tutorStates

/** Applications to become a tutor, which the staff decide on. */
export const tutorApplications: Area = ({ get, post }, services) => {
  const { desk, messages, profiles, roles, store, tutors, tutorWork, users } = services
  /** Rejected applications. They fill the form when the user applies again. */
  const refused = store.records('refusedTutor')

  const applicationOf = ({ tutorName, tutorNameEn, phoneNumber, company, position, job }: TutorApplication) =>
    ({ tutorName, tutorNameEn, phoneNumber, company, position, job })
  /** Whether the user has applied. Tutors who only teach lessons can still apply to sell services. */
  const hasApplied = ({ id: userId }: User, formal: boolean) =>
    !!tutors.records.count({ userId, status: formal ? [applied, selling] : [applied, selling, lecturing, registered] })

  get('tutor/tutorinfoapply/checkIfSubmit/:userId?', ({ user, query }) => {
    const earlier = refused.first({ userId: user.id })?.told ?? tutors.own(user)
    return { ifSubmit: hasApplied(user, query.formal), user: shownUser(user), told: earlier && applicationOf(earlier) }
  })

  post('tutor/tutorinfoapply/tutorApplySubmit', ({ user, body: { formal, ...application } }) => {
    if (hasApplied(user, formal))
      throw new Refusal('您已完成导师信息登记！')
    refuseIf(firstError(tutorApplication, application))
    tutors.checkName(application.tutorNameEn, { userId: user.id })
    // This application replaces a registration that the staff haven't decided on yet.
    tutors.records.remove({ userId: user.id, status: registered })
    tutors.add({
      ...application,
      userId: user.id,
      photo: profiles.of(user).headImg,
      status: formal ? applied : registered,
    })
    refused.remove({ userId: user.id })
  })

  desk.queues.push({
    title: '导师登记',
    waiting: (byId, limit) => tutors.records.find({ status: [applied, registered], ...byId }, limit).map(tutor => ({
      id: tutor.id,
      title: tutor.tutorName,
      details: [
        tutor.status === registered ? '只给课程讲课，不公开展示，也不接单' : '申请入驻：有自己的主页，可以接单',
        ...tutorApplication.slice(1).map(({ field, label }) => `${label}：${tutor[field] ?? ''}`),
      ].join('\n'),
    })),
    choices: ['通过', '不通过'],
    decide(id, choice, remark) {
      const { userId, status, ...application } = tutors.records.get(id)!
      if (choice === '通过') {
        // Tutors who taught lessons before stay the teachers of their courses and camps.
        const lecturer = tutors.records.first({ userId, status: lecturing })
        if (lecturer) {
          renameInCourses(services, lecturer, application.tutorNameEn)
          tutors.records.remove({ id: lecturer.id })
        }
        tutors.records.update(id, { status: status === registered ? lecturing : selling })
      }
      else {
        refused.insert({ userId: userId!, told: applicationOf(application) })
        tutors.records.remove({ id })
      }
      messages.notify(
        userId!,
        `导师登记${choice}`,
        choice === '通过' ? `欢迎加入。${remark}` : remark || '登记的信息没有通过核对，可以修改后再次提交。',
        choice !== '通过' ? `/pages/tutor/apply${status ? '' : '?formal=true'}` : status ? '/pages/service/user/taskList' : '/pages/tutor/rate',
      )
    },
  })

  // Tutors can only close their user account after the staff have ended their work in this list.
  roles.list({
    title: '在职导师',
    holders: (filter, limit) => tutors.records.find({ status: teachingStates, ...filter }, limit),
    nameOf: ({ tutorNameEn }) => tutorNameEn,
    choice: '注销导师账号',
    end({ id }) {
      // A finished service is paid only after its buyer has confirmed it.
      const isBusy = tutorWork.records.count({ tutorId: id, serviceStatus: [...unfinished, itemStates.done] })
      refuseIf(isBusy ? '这位导师还有没完成或待确认的服务，确认或取消以后才能注销' : undefined)
      tutors.records.update(id, { status: left })
      const text = '您不会再收到新的订单。钱包里的收益还是您的，解冻以后都能提现。'
      return { title: '导师账号已注销', text, page: '/pages/user/purse/purseIndex' }
    },
  })

  // Buyers pay more for a tutor abroad, so the staff record who lives there.
  desk.queues.push({
    title: '海外导师',
    lookup: '导师的手机号或邮箱',
    choices: ['住在海外', '住在国内'],
    remark: '',
    ifAnytime: true,
    waiting: (byId, limit, search) =>
      tutors.records
        .find({ status: selling, ...byId, ...search && { userId: users.ownerOf(search)?.id ?? 0 } }, limit)
        .map(({ id, tutorNameEn, cities, ifAbroad }) =>
          ({ id, title: tutorNameEn, details: `${tutorTypes[ifAbroad ?? 0]}，所在城市：${cities.join('、') || '未填写'}` })),
    decide: (id, choice) => void tutors.records.update(id, { ifAbroad: choice === '住在海外' ? 1 : 0 }),
  })
}
