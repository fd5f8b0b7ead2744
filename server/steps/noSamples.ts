import type { Services } from '../services'
import { parseOutline } from '@domain/outline'
import certificates from './texts/certificates.md?raw'
import { gifts } from './texts/gifts'
import schools from './texts/schools.md?raw'

/** Removes the sample positions, campus recruitments, job offers, partner schools and shops. */
export function removeSampleData(services: Services) {
  const { jobApplications, campus, interviewRecords, positions, resumeLinks, schoolGifts, store, users } = services
  store.transaction(() => {
    // Applicants can still read closed positions.
    const open = positions.records.find({ ifSample: 1, jobStatus: 1 })
    open.forEach(({ id }) => positions.records.update(id, { jobStatus: 0 }))
    // Removes the sample student's application, which the staff would otherwise have to answer.
    const students = users.records.find({ nickName: '桐花开了没（示例）' }).map(({ id }) => id)
    jobApplications.records.remove({ userId: students })
    campus.records.remove({ ifSample: 1 })
    // The interview questions of the sample companies.
    const companyId = [...new Set(positions.records.find({ ifSample: 1 }).map(position => position.companyId))]
    store.records('interviewInfo').find({ userId: 0, companyId }).forEach(question => interviewRecords.retire(question))
    store.records('interviewInfoCollect').remove({ companyId })
    store.records('offerInfo').remove({ ifSample: 1 })
    // The rewards of sample shops. Those that users have bought are marked as sold out, so that they stay readable.
    const packs = store.records('giftPack')
    const shops = gifts.flatMap(({ companyName = [] }) => companyName)
    packs.find({ companyName: shops })
      .forEach(({ id, exchangeNum: stock }) => stock ? packs.update(id, { stock }) : packs.remove({ id }))
    store.records('certificate').remove({ certId: parseOutline(certificates, '*').map(({ fields }) => fields[0]) })

    const samples = parseOutline(schools, '#').map(({ fields }) => fields)
    const schoolId = store.records('partnerSchool').find({ schoolName: samples.map(([name]) => name) }).map(({ id }) => id)
    for (const kind of ['schoolStudent', 'schoolMembership', 'schoolRight', 'personalityHomework'] as const)
      store.records(kind).remove({ schoolId })
    resumeLinks.records.find({ schoolId }).forEach(({ id }) => resumeLinks.close(id))
    store.records('partnerSchool').remove({ id: schoolId })
    const userId = users.records.find({ userDesId: samples.map(([, abbr]) => abbr) }).map(({ id }) => id)
    store.records('giftActivity').remove({ id: schoolGifts.records.find({ userId }).map(({ activityId }) => activityId) })
    schoolGifts.records.remove({ userId })
  })
}

/**
 * Removes the phone numbers of the two sample accounts. If the server sends real SMS, the owners of these numbers could
 * otherwise sign in to the sample accounts.
 */
export function removeSamplePhoneNumbers({ sessions, store, tutors, users }: Services) {
  const tutorIds = tutors.records.find({ tutorNameEn: 'Vivian' }).map(({ userId }) => userId!)
  const samples = [
    ...users.records.find({ tel: '13800000035', nickName: '桐花开了没（示例）' }),
    ...users.records.find({ tel: '13800000036', id: tutorIds }),
  ]
  store.transaction(() => samples.forEach((user) => {
    users.records.update(user.id, { tel: '' })
    sessions.endAll(user)
  }))
}
