/*
 * Fills the job pages with applications in several states, a collected position, a cover letter,
 * an attachment and an email record. The ids of the new records go into the page queries, while
 * the job, company and offer must already be in the store.
 */
import type { SubjectExamples } from '.'
import { addDays, formatDate } from '@domain/dates'
import { jobApplicationStates } from '@domain/jobs/states'

export default (({ jobApplications, attachments, files, coverLetters, positions, now, store, users }, user) => {
  users.changeJobInfo(user, { preferenceJob: '产品经理', preferenceCity: '上海', jobType: 4 })
  // Inserts the application directly as unseen and returns only its id, which is what `decline`
  // and `invite` take.
  const apply = (companyJobsId: number) =>
    jobApplications.records.insert({
      userId: user.id,
      companyJobsId,
      deliveryStatus: jobApplicationStates.unseen,
      gmtView: '',
      messageId: 0,
      feedbackInfoEntity: null,
    }).id
  // Jobs 5, 6 and 7 each get an application. Only the first two are named; the third stays unseen.
  const [declined, invited] = [5, 6, 7].map(apply)
  jobApplications.decline(declined, 0, '希望你有更多的项目经历')
  // Counted from `now()`, so the interview lies three days ahead whenever this runs.
  jobApplications.invite(invited, `${formatDate(addDays(now(), 3))}T14:30`, '带上作品集')

  positions.collected.add(user, 4)
  const { id: emailId } = coverLetters.create(user, { emailTitle: '应聘产品经理-小红', emailBody: '<p>我做过社团的<b>小程序</b></p>', lang: 0 })
  // The content is only the four characters with which a PDF begins. The file is saved first,
  // because the attachment needs its url.
  const { id: attachId } = attachments.add(user, files.save(new TextEncoder().encode('%PDF'), '作品集.pdf', user).url, '')
  // Only adds the record of an email; nothing here sends one.
  store
    .records('emailSendInfo')
    .insert({
      userId: user.id,
      receivedBy: 'hr@my-company.careers',
      emailTitle: '自荐',
      emailBody: '<p>您好</p>',
      emailAttachmentEntityList: [],
    })

  return {
    pages: {
      'pages/job/': { jobId: 1 },
      'pages/recruitment/positionDetail': { jobId: 1 },
      'pages/recruitment/campusInfo': { companyId: 1 },
      'pages/recruitment/company': { companyId: 1 },
      'pages/recruitment/offer': { offerId: store.records('offerInfo').first({})!.id },
      'pages/recruitment/reasonDetail': { deliveryId: declined },
      'pages/recruitment/interviewDetail': { deliveryId: invited },
      'pages/recruitment/updateEmailName': { emailId, emailName: '应聘产品经理-小红' },
      'pages/recruitment/updateAttachName': { attachId, attachName: '作品集.pdf' },
      'pages/recruitment/transfer': { jumpUrl: 'https://careers.example.com' },
    },
  }
}) satisfies SubjectExamples
