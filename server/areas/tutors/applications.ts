/*
 * Handles tutors from their application to the closing of their account. The status of a tutor
 * record drives it: a formal application starts at 0 and becomes 1 when accepted, one for
 * lecturing alone starts at 3 and becomes 2, and a closed account is 4. A refusal deletes the
 * record but keeps the answers in refusedTutor, so the form can be filled in again. The staff act
 * through two desk queues and a role list, and applicants hear of the decision by message.
 */
import type { TutorApplication } from '@domain/calls/tutors'
import type { Stored, User } from '@domain/records'
import type { Area } from '../../api'
import { firstFault } from '@domain/forms'
import { tutorApplication } from '@domain/tutors/application'
import { itemStates, unfinished } from '@domain/tutors/itemStates'
import { tutorTypes } from '@domain/tutors/services'
import { check, Refusal } from '../../refusals'
import { shownUser } from '../../services/people/users'
import { lecturing } from '../../services/tutors/tutors'
import { rename } from './offers'

/**
 * Adds the record kind to the store's own types, so that records('refusedTutor') knows its fields.
 */
declare module '../../store' {
  interface Kinds { refusedTutor: Stored & { userId: number, told: TutorApplication } }
}

/** Whoever wants to teach applies, and the staff decide. */
export const tutorApplications: Area = ({ get, post }, services) => {
  const { desk, messages, profiles, roles, store, tutors, tutorWork, users } = services
  /** What the staff didn't accept: whoever applies again goes on from there. */
  const refused = store.records('refusedTutor')

  // Copies just the answers of the form, so ids, status and photo of a tutor record neither reach
  // the form nor get saved with a refusal.
  const toldBy = ({ tutorName, tutorNameEn, phoneNumber, company, position, job }: TutorApplication) =>
    ({ tutorName, tutorNameEn, phoneNumber, company, position, job })
  /** Whoever has only registered for lessons may still apply. */
  const isDone = ({ id: userId }: User, formal: boolean) =>
    !!tutors.records.count({ userId, status: formal ? [0, 1] : [0, 1, 2, 3] })

  get('tutor/tutorinfoapply/checkIfSubmit/:userId?', ({ user, query }) => {
    // Refused answers come before an existing tutor record, as they're what the user has to
    // correct. Someone with neither gets no answers.
    const told = refused.first({ userId: user.id })?.told ?? tutors.own(user)
    return { ifSubmit: isDone(user, query.formal), user: shownUser(user), told: told && toldBy(told) }
  })

  post('tutor/tutorinfoapply/tutorApplySubmit', ({ user, body: { formal, ...told } }) => {
    // A formal application is blocked by status 0 or 1, any other by 0 to 3. A closed account,
    // with status 4, doesn't stop its owner from applying again.
    if (isDone(user, formal))
      throw new Refusal('您已完成导师信息登记！')
    // The checks come before anything is removed, so a faulty application leaves the earlier one
    // in place.
    check(firstFault(tutorApplication, told))
    tutors.checkName(told.tutorNameEn, { userId: user.id })
    // An application says all that a registration would, which nobody needs to look at any more.
    tutors.records.remove({ userId: user.id, status: 3 })
    tutors.add({ ...told, userId: user.id, photo: profiles.of(user).headImg, status: formal ? 0 : 3 })
    // From here on the new record supplies the answers, and the refused ones would only hide it.
    refused.remove({ userId: user.id })
  })

  desk.queues.push({
    title: '导师登记',
    waiting: (one, first) => tutors.records.find({ status: [0, 3], ...one }, first).map(tutor => ({
      id: tutor.id,
      title: tutor.tutorName,
      details: [
        tutor.status ? '只给课程讲课，不公开展示，也不接单' : '申请入驻：有自己的主页，可以接单',
        ...tutorApplication.slice(1).map(({ field, label }) => `${label}：${tutor[field] ?? ''}`),
      ].join('\n'),
    })),
    choices: ['通过', '不通过'],
    decide(id, choice, remark) {
      // The status is read before the update and stays the old one below, where 0 means a formal
      // application and 3 one for lecturing.
      const { userId, status, ...asked } = tutors.records.get(id)!
      if (choice === '通过') {
        // Whoever gave lessons before goes on with them.
        const registered = tutors.records.first({ userId, status: 2 })
        // The new record replaces the old one. The rename gets the old record and the new name
        // while that record still exists.
        if (registered) {
          rename(services, registered, asked.tutorNameEn)
          tutors.records.remove({ id: registered.id })
        }
        tutors.records.update(id, { status: status ? 2 : 1 })
      }
      else {
        // The answers are saved before the record that holds them is removed.
        refused.insert({ userId: userId!, told: toldBy(asked) })
        tutors.records.remove({ id })
      }
      // The page depends on choice and status: a refused applicant returns to the same kind of
      // form, an accepted lecturer goes to the task list, and an accepted formal tutor to the
      // rates. An empty remark on a refusal is replaced by a standard sentence.
      messages.notify(
        userId!,
        `导师登记${choice}`,
        choice === '通过' ? `欢迎加入。${remark}` : remark || '登记的信息没有通过核对，可以修改后再次提交。',
        choice !== '通过' ? `/pages/tutor/apply${status ? '' : '?formal=true'}` : status ? '/pages/service/user/taskList' : '/pages/tutor/rate',
      )
    },
  })

  // Whoever wants to close their account asks for this first.
  roles.list({
    title: '在职导师',
    holders: (one, first) => tutors.records.find({ status: lecturing, ...one }, first),
    nameOf: ({ tutorNameEn }) => tutorNameEn,
    choice: '注销导师账号',
    end({ id }) {
      // What is done is paid only once its buyer has confirmed it.
      const isBusy = tutorWork.records.count({ tutorId: id, serviceStatus: [...unfinished, itemStates.done] })
      // With undefined there is no fault and the account can be closed. One unfinished or
      // unconfirmed service is enough to prevent it.
      check(isBusy ? '这位导师还有没完成或待确认的服务，确认或取消以后才能注销' : undefined)
      // The record is kept with a new status instead of being removed.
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
    // Text that belongs to no user searches for userId 0, so the condition stays in place and the
    // list isn't shown unfiltered.
    waiting: (one, first, sought) =>
      tutors.records
        .find({ status: 1, ...one, ...sought && { userId: users.ownerOf(sought)?.id ?? 0 } }, first)
        .map(({ id, tutorNameEn, cities, ifAbroad }) =>
          ({ id, title: tutorNameEn, details: `${tutorTypes[ifAbroad ?? 0]}，所在城市：${cities.join('、') || '未填写'}` })),
    // The stored 1 or 0 is also the index into tutorTypes above, where a tutor without a value
    // counts as 0.
    decide: (id, choice) => void tutors.records.update(id, { ifAbroad: choice === '住在海外' ? 1 : 0 }),
  })
}
