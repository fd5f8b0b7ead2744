import type { Area } from '../../api'
import { firstFault } from '@domain/forms'
import { tutorApplication } from '@domain/tutors/application'
import { check, Refusal } from '../../refusals'
import { shownUser } from '../../services/people/users'

/** Whoever wants to teach applies, and the staff decide. */
export const tutorApplications: Area = ({ get, post }, { desk, messages, profiles, tutors }) => {
  get('tutor/tutorinfoapply/checkIfSubmit/:userId?', ({ user }) => ({ ifSubmit: !!tutors.own(user), user: shownUser(user) }))

  post('tutor/tutorinfoapply/tutorApplySubmit', ({ user, body }) => {
    if (tutors.own(user))
      throw new Refusal('您已完成导师信息登记！')
    check(firstFault(tutorApplication, body))
    tutors.add({ ...body, userId: user.id, photo: profiles.of(user).headImg, status: 0 })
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
      const { userId } = tutors.records.get(id)!
      if (choice === '通过')
        tutors.change(id, { status: 1 })
      else
        tutors.records.remove({ id })
      messages.notify(userId!, `导师登记${choice}`, choice === '通过' ? `欢迎加入。${remark}` : remark || '登记的信息没有通过核对，可以修改后再次提交。', choice === '通过' ? '/pages/tutor/rate' : '/pages/tutor/apply')
    },
  })
}
