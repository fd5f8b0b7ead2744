/*
 * Takes a school employee's application from submission through signing to the decision of the
 * staff, and lets the staff end the partnership later. The state lives in partners.records: the
 * user's calls write to it through apply and sign, and the desk queue and the role list read it by
 * status. Decisions go back through accept, refuse and end, and the applicant is told the outcome.
 */
import type { Area } from '../../api'
import { terms } from '@domain/agreements'
import { visibleFields } from '@domain/forms'
import { partnerFields, partnerStates, withDepartment } from '@domain/schools/partners'
import { requireOwn } from '../../refusals'
import { notEmpty } from '../../store'

/** Partnerships with school employees, who apply and are accepted or refused by the staff. */
export const schoolPartnersArea: Area = (
  { get, post, waiting },
  { desk, messages, roles, schoolPartners: partners },
) => {
  // Someone who never applied gets an explicit null, since an undefined field would vanish from
  // JSON.
  get('app/shareUserInfo/getShareUserInfoV2', ({ user }) => ({
    shareUserInfo: partners.of(user) ?? null,
    userInfo: { tel: user.tel, userDesId: user.userDesId },
  }))
  post('app/shareUserInfo/submitApplyToSign', ({ user, body }) => ({ id: partners.apply(user, body).id }))
  get('share/shareuserinfo/getApplyInfoById/:id', ({ user, params }) => ({ shareUserInfo: requireOwn(partners.records.get(params.id), user) }))
  waiting.post('share/shareuserinfo/submitApplyToAuditFromSign', ({ user, body: { id, signUrl } }) => partners.sign(user, id, signUrl))

  desk.queues.push({
    title: '学校合作申请',
    // An application shows up here once it has a signUrl. One that was submitted but not yet
    // signed stays out of the queue.
    waiting: (byId, limit) =>
      partners.records
        .find({ status: partnerStates.notAccepted, signUrl: notEmpty, ...byId }, limit)
        .map(application => ({
          id: application.id,
          title: `${application.name} · ${application.school}`,
          details: visibleFields(partnerFields, withDepartment(application))
            .map(({ field, label }) => `${label}：${field === 'certificate' ? '/file/images/' : ''}${withDepartment(application)[field as 'name']}`)
            .join('\n'),
        })),
    choices: ['通过', '不通过'],
    // Accepting returns early, so the code below it handles refusals alone. Both branches take the
    // receiver of the message from the record that partners gives back.
    decide(id, choice, reason) {
      const page = '/pages/school-tutor/apply'
      if (choice === '通过') {
        return messages.notify(
          partners.accept(id).userId,
          '学校合作已开通',
          '简历收集链接和会员赠送链接都准备好了。',
          page,
        )
      }
      // The reason in the message is the one on the returned record, not the argument as the staff
      // typed it.
      const { userId, reason: why } = partners.refuse(id, reason)
      messages.notify(userId, '学校合作申请未通过', `修改以后可以再次提交。${why}`, page)
    },
  })

  roles.list({
    title: '合作老师',
    // The filter is spread after the status, so a filter with a status of its own would replace
    // the accepted one.
    holders: (filter, limit) => partners.records.find({ status: partnerStates.accepted, ...filter }, limit),
    nameOf: ({ name, school }) => `${name} · ${school}`,
    choice: '结束合作',
    end(partner) {
      partners.end(partner)
      const text = `简历收集链接和会员赠送链接已经停用，学生领到的会员继续有效。收来的简历请在${terms.keepDays}天内删除。`
      return { title: '学校合作已结束', text }
    },
  })
}
