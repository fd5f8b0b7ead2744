/*
 * Registers the calls with which users apply to positions, follow their applications and answer
 * interview invitations, and gives the staff three queues of the same applications. Changes of
 * state go through the `jobApplications` service, while lists and counts are read straight from
 * its `records` and `interviews`. A decision at the desk ends in that service too, so the user's
 * next look at their lists reads the same records that the staff changed. Ids that come with a
 * request are checked for ownership before a record is shown.
 */
import type { JobInterview, StoredJobApplication } from '@domain/records'
import type { Area } from '../../api'
import type { DeskQueue } from '../../services/desk'
import type { Where } from '../../store'
import { formatDate } from '@domain/dates'
import { cancelReasons, declineReasons } from '@domain/jobs/jobApplications'
import { applicationRefusals, interviewStates, jobApplicationStates } from '@domain/jobs/states'
import { taskIds } from '@domain/money/tasks'
import { Refusal, requireOwn } from '../../refusals'
import { Since } from '../../store'
import { paginate } from '../../utils/pagination'

/** Applications to positions. The staff enter the employer's answers at /desk. */
export const jobApplicationsArea: Area = ({ get, put, waiting }, services) => {
  const { now, jobApplications, positions, outbox, resumes, tasks, desk, userLabels, users } = services
  const { records, interviews } = jobApplications
  // Counts the records at each call instead of keeping a counter, so the task's check and
  // `todayDeliveryList` can't disagree.
  const today = (userId: number) => records.count({ userId, gmtCreate: new Since(formatDate(now())) })
  tasks.done[taskIds.applyForJob] = ({ id }) => today(id) > 0

  waiting.put('app/email/sendemail/sendAndDeliverySimple', async ({ user, body }) => {
    const { companyJobsId, jobEmailInfoEntity, attachmentList } = body
    // Uses the same `apply` as the batch with a list of one, but returns nothing to the app.
    await jobApplications.apply(user, [companyJobsId], jobEmailInfoEntity?.id, attachmentList)
  })
  waiting.put('app/email/sendemail/sendAndDeliverySimpleBatch', async ({ user, body }) => {
    // Unticked entries go before the cut, so the limit counts chosen positions: of 150 entries
    // with 120 ticked, the first 100 ticked ones are applied to.
    const chosen = body.companyJobsEntityList.filter(({ ifChecked }) => ifChecked).slice(0, 100)
    if (!chosen.length)
      throw new Refusal('请选择要投递的职位')
    const ids = chosen.map(({ companyJobId }) => companyJobId)
    // Applications to several positions at once must not go to the user's current employer. The app's list leaves out
    // that employer, but the user may have added it to their resume after the list was loaded.
    const employers = ids.length > 1 ? positions.employersOf(user) : []
    // This runs before `apply`, so a single match stops the whole batch and nothing is sent. For
    // one position `employers` is empty and the check passes.
    if (ids.some(id => employers.includes(positions.get(id).companyId)))
      throw new Refusal('这些职位里有你现在的公司，都没有投递，请重新选择', applicationRefusals.outdatedList)
    return jobApplications.apply(user, ids, body.jobEmailInfoEntity?.id, body.attachmentList)
  })

  get('app/recruitment/jobsdelivery/myJobDelivery', ({ user, query }) => {
    // 0 is a state of its own, so a missing filter becomes -1 and the test is `>= 0`. A plain
    // truth test would turn the filter for state 0 into a list of everything.
    const status = query.deliveryStatus ?? -1
    return {
      list: records.page({ userId: user.id, ...(status >= 0 && { deliveryStatus: status as 0 | 1 | 2 }) }, query, {
        show: application => jobApplications.shown(application, user),
      }),
    }
  })
  get('app/recruitment/jobsdelivery/jobDeliveryDetail/:id', ({ user, params }) => ({
    deliveryEntity: jobApplications.shown(requireOwn(records.get(params.id), user), user),
  }))
  // The first number includes applications in whatever state: with 5 applications, 2 of them
  // viewed and 1 declined, the answer has 5 and 2.
  get('app/recruitment/jobsdelivery/getDeliveryNum', ({ user }) => ({
    deliveredNum: records.count({ userId: user.id }),
    deliveredViewNum: records.count({ userId: user.id, deliveryStatus: jobApplicationStates.viewed }),
    interviewNum: jobApplications.interviewsOf(user, interviewStates.upcoming).length,
  }))
  get('app/recruitment/jobsdelivery/todayDeliveryList', ({ user }) => {
    const size = today(user.id)
    // Reading this list also tries to finish the daily task. Without an application today `finish`
    // isn't called and `insert` is false.
    return { size, insert: size > 0 && tasks.finish(user, taskIds.applyForJob) }
  })

  get('app/recruitment/jobsdeliveryinterview/getInterviewListByUserId', ({ user, query }) => {
    const state = query.interviewState ?? interviewStates.upcoming
    // The pages are made of interviews, and `deliveryId` leads from each to its application. The
    // `!` relies on an interview never outliving its application.
    return {
      page: paginate(jobApplications.interviewsOf(user, state), query, ({ deliveryId }) =>
        jobApplications.shown(records.get(deliveryId)!, user)),
    }
  })
  // The id is that of the application, not of the interview, as it is looked up in `records`. The
  // update below takes an interview's id.
  get('app/recruitment/jobsdeliveryinterview/getInterviewDetailById/:id', ({ user, params }) => ({
    deliveryEntity: jobApplications.shown(requireOwn(records.get(params.id), user), user),
  }))
  put('app/recruitment/jobsdeliveryinterview/update', ({ user, body }) => {
    const invitation = requireOwn(interviews.get(body.deliveryInterviewId), user)
    // Without `ifAccept` the invitation is only marked as read. It isn't cancelled by this, which
    // takes `cancelInterview` and a reason.
    if (body.ifAccept)
      jobApplications.accept(user, invitation.id, body)
    else
      interviews.updateQuietly(invitation, { ifRead: 1 })
  })
  put('app/recruitment/jobsdeliveryinterview/cancelInterview', ({ user, body }) =>
    jobApplications.cancel(user, body.deliveryInterviewId, body.cancelType, body.cancelAddedReason, body))

  // The order of the checks decides: a cancelled interview shows as cancelled even if it was
  // accepted, and an accepted one shows as accepted whether or not it is over.
  function progressOf({ interviewState, ifAccept, cancelType, cancelAddedReason }: JobInterview) {
    if (interviewState === interviewStates.cancelled)
      return `已取消：${cancelReasons[cancelType]}${cancelAddedReason && `（${cancelAddedReason}）`}`
    if (ifAccept)
      return '对方已接受'
    return interviewState === interviewStates.over ? '已面试' : '等待面试'
  }

  // These labels are both what the staff see and the values that `decide` compares, so the queues
  // and `decide` must share them.
  const [read, decline, invite] = ['已查看', '不合适', '邀请面试']
  function deskEntry(application: StoredJobApplication) {
    const { jobsEntity, deliveryInterviewEntity: interview } = jobApplications.shown(application)
    // The applicant may be missing, so their name is only looked up if there is one. The label is
    // still made from the id.
    const applicant = users.get(application.userId)
    const facts = [
      `${userLabels.of(application.userId, applicant && resumes.nameOf(applicant))} · ${application.gmtView ? '已查看' : '未查看'}`,
      interview && `面试 ${interview.interviewDate} ${interview.interviewTime}，${progressOf(interview)}`,
    ].filter(Boolean)
    return {
      id: application.id,
      title: `${jobsEntity.jobName} · ${jobsEntity.companyName}`,
      details: facts.join('\n'),
      mail: outbox.get(application.messageId),
    }
  }
  /** The staff's queue of applications in a given state, latest first, with a search by applicant. */
  const inState = (state: Pick<Where<StoredJobApplication>, 'deliveryStatus' | 'ifInvited'>): Omit<DeskQueue, 'title' | 'choices'> => ({
    lookup: '手机号或邮箱',
    waiting(byId, limit, search) {
      // A search that finds nobody filters by user 0. Leaving the filter out instead would list
      // the applications of everyone.
      const applicant = search && { userId: users.ownerOf(search)?.id ?? 0 }
      return records.find({ ...state, ...applicant, ...byId }, { latestFirst: true, ...limit }).map(deskEntry)
    },
    inputs: { 不合适的原因: declineReasons, 面试时间: 'moment' },
    decide(id, choice, remark, answers = {}) {
      // `indexOf` gives -1 for a missing or unknown reason, which `Math.max` raises to 0, the
      // first reason; the third one gives 2. Any choice other than declining or inviting marks the
      // application as viewed.
      if (choice === decline)
        jobApplications.decline(id, Math.max(declineReasons.indexOf(answers.不合适的原因), 0), remark)
      else if (choice === invite)
        jobApplications.invite(id, answers.面试时间 ?? '', remark)
      else
        jobApplications.markViewed(id)
    },
  })
  // `ifInvited` splits the viewed applications between the first two queues. A declined one can
  // still be marked as viewed or invited from the third queue, which moves it out of there once
  // its `deliveryStatus` changes.
  desk.queues.push({
    ...inState({ deliveryStatus: [jobApplicationStates.unseen, jobApplicationStates.viewed], ifInvited: null }),
    title: '职位投递',
    choices: [read, decline, invite],
  }, {
    ...inState({ deliveryStatus: jobApplicationStates.viewed, ifInvited: 1 }),
    title: '已邀请面试的人',
    choices: [decline, invite],
    ifAnytime: true,
  }, {
    ...inState({ deliveryStatus: jobApplicationStates.declined }),
    title: '不合适的投递',
    choices: [read, invite],
    ifAnytime: true,
  })
}
