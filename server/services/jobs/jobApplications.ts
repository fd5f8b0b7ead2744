import type { JobApplication, JobInfo, JobInterview, StoredJobApplication, StoredJobInterview, User } from '@domain/records'
import type { Provides, Services } from '..'
import type { Records } from '../../store'
import type { AttachmentInput } from './attachments'
import { addDays, dottedDate, formatLongDate } from '@domain/dates'
import { applicationTitle, cancelReasons, shortJobName } from '@domain/jobs/jobApplications'
import { companyName } from '@domain/jobs/positions'
import { applicationRefusals, interviewStates, jobApplicationStates, positionStates } from '@domain/jobs/states'
import { escapeHtml } from '@domain/richText'
import { Refusal, refuseIf, requireOwn } from '../../refusals'

declare module '../../store' {
  interface Kinds {
    interviewInvitation: StoredJobInterview
  }
}

declare module '..' {
  interface Services { jobApplications: JobApplications }
}

export const provides: Provides = {
  jobApplications: services => new JobApplications(services),
}

const invitationPage = (deliveryId: number) => `/pages/recruitment/interviewDetail?deliveryId=${deliveryId}`
const refusalPage = (deliveryId: number) => `/pages/recruitment/reasonDetail?deliveryId=${deliveryId}`
const momentOf = ({ interviewDate, interviewTime }: Pick<StoredJobInterview, 'interviewDate' | 'interviewTime'>) =>
  `${dottedDate(interviewDate)} ${interviewTime}`

/** The interview time that was shown to the user when they answered. */
type SeenTime = Partial<Pick<StoredJobInterview, 'interviewDate' | 'interviewTime'>>

type Dependencies = Pick<
  Services,
  | 'attachments' | 'coverLetters' | 'positions' | 'messages' | 'onlineResumes' | 'outbox' | 'store' | 'users'
>

/** Job applications: a mail to the employer with attachments, and the employer's answers. */
export class JobApplications {
  readonly records: Records<StoredJobApplication>
  readonly interviews: Records<StoredJobInterview>

  constructor(private services: Dependencies) {
    const { store } = services
    this.records = store.records('jobsDelivery')
    this.interviews = store.records('interviewInvitation')
  }

  /**
   * Applies to all of these positions that are open, or to none. Positions to which the user has applied before are
   * skipped, so that a repeated request sends nothing twice. Without `sent`, the attachments are those that the user
   * has chosen for all applications.
   */
  async apply(
    user: User,
    ids: unknown[],
    letterId: unknown,
    sent: AttachmentInput[] = this.services.attachments.of(user).defaultList,
  ) {
    const positions = [...new Set(ids.map(Number))].map(id => this.services.positions.get(id))
    const isNew = ({ id }: JobInfo) => !this.services.positions.get(id, user).ifDelivery
    // Applications that were sent before count as delivered, even if the position was closed since.
    const accepted = positions.filter(position => position.jobStatus || !isNew(position))
    if (!accepted.length)
      throw new Refusal(positions.length > 1 ? '这些职位都已关闭，没有投递' : '职位已关闭', applicationRefusals.outdatedList)
    if (accepted.some(isNew)) {
      const sendMail = await this.prepareMails(user, accepted.filter(isNew), letterId, sent)
      this.services.store.transaction(() => {
        // Another request may have applied for the position while the mails were prepared.
        for (const position of accepted.filter(isNew)) {
          const { id: messageId } = sendMail(position)
          const application = { userId: user.id, companyJobsId: position.id }
          // Replaces an earlier application whose mail didn't arrive.
          this.records.remove(application)
          this.records.insert({ ...application, deliveryStatus: jobApplicationStates.unseen, gmtView: '', messageId, feedbackInfoEntity: null })
        }
      })
    }
    return { deliveredNum: accepted.length, closedNum: positions.length - accepted.length }
  }

  /** Prepares the attachments and the letter. Returns a function that mails them to the employer of a position. */
  private async prepareMails(user: User, positions: JobInfo[], letterId: unknown, sent: AttachmentInput[]) {
    const { attachments: userAttachments, coverLetters, onlineResumes, outbox, users } = this.services
    const preferences = users.jobInfo(user)
    refuseIf(onlineResumes.describeMissing(user, preferences), applicationRefusals.incompleteResume)
    const letter = Number(letterId) > 0 ? coverLetters.owned(letterId, user) : undefined
    const attachments = await userAttachments.pack(user, sent, positions)
    const lang = letter ? letter.lang : coverLetters.langOf(attachments)
    const names = [coverLetters.nameIn(lang, user, attachments), user.userName]
    const from = coverLetters.sender(user, attachments)
    const wantedJobs = preferences?.preferenceJob.replaceAll(',', '、')

    return (position: JobInfo) => {
      const { jobName, resumeEmail } = position
      const title = applicationTitle(letter?.emailTitle ?? '', jobName, names, lang, wantedJobs)
      const place = this.placeOf(position)
      const subject = title.includes(place) ? title : title.replace(shortJobName(jobName), `$&（${place}）`)
      const job = place ? `${jobName}（${place}）` : jobName
      const body = letter?.emailBody ?? `<p>${escapeHtml(coverLetters.defaultText(user, attachments, job))}</p>`
      return outbox.mail(resumeEmail, subject, body, {
        ifHtml: true,
        attachments,
        from,
        page: '/pages/recruitment/myDelivery',
      })
    }
  }

  /** The city, if the employer offers the same job in several cities. */
  private placeOf({ resumeEmail, jobName, workCity }: JobInfo) {
    const offers = this.services.positions.records.find({ resumeEmail, jobName, jobStatus: positionStates.open })
    return offers.some(offer => offer.workCity !== workCity) ? workCity : ''
  }

  /** An application with its position, and with the employer's answer. */
  shown({ id, userId, messageId, ifInvited: _, ...application }: StoredJobApplication, user?: User): JobApplication {
    const jobsEntity = this.services.positions.getOrPlaceholder(application.companyJobsId, user)
    const interview = this.interviews.first({ deliveryId: id })
    return {
      ...application,
      // An employer who answered must have received the mail.
      undelivered: application.deliveryStatus ? '' : this.services.outbox.deliveryErrorOf(messageId),
      jobsDeliveryId: id,
      jobsEntity,
      companyEntity: jobsEntity.companyEntity,
      deliveryInterviewEntity: interview ? this.interviewForApplicant(interview) : null,
    }
  }

  /**
   * Marks an application as viewed by the employer. Any answer of the employer does this, too. An earlier refusal is
   * withdrawn.
   */
  private setViewed(id: number) {
    const { userId, deliveryStatus, gmtView } = this.records.get(id)!
    if (deliveryStatus === jobApplicationStates.declined)
      this.services.messages.markOutdated(userId, refusalPage(id), '已撤回')
    return this.records.update(id, { deliveryStatus: jobApplicationStates.viewed, gmtView: gmtView || this.now() })
  }

  /**
   * The employer has viewed an application. If this withdraws a refusal, an interview that the refusal had cancelled
   * takes place after all, unless its time has passed.
   */
  markViewed(id: number) {
    const invitation = this.interviews.first({ deliveryId: id })
    const before = invitation && this.shownInterview(invitation)
    const application = this.setViewed(id)
    if (before?.interviewState !== interviewStates.cancelled)
      return
    const { interviewState } = this.shownInterview(invitation!)
    if (interviewState === interviewStates.over)
      this.interviews.update(invitation!.id, { gmtCancel: before.gmtModify, cancelAddedReason: '招聘方当时认为不合适' })
    else if (interviewState === interviewStates.upcoming)
      this.tell(application, '面试照常进行', `对方撤回了“不合适”\n面试时间：${momentOf(invitation!)}`, invitationPage(id))
  }

  decline(id: number, feedbackType: number, reason: string) {
    this.setViewed(id)
    const invitation = this.interviews.first({ deliveryId: id })
    const isAwaited = !!invitation && this.shownInterview(invitation).interviewState === interviewStates.upcoming
    if (isAwaited)
      this.services.messages.markOutdated(invitation.userId, invitationPage(id), '已取消')
    const application = this.records.update(id, {
      deliveryStatus: jobApplicationStates.declined,
      feedbackInfoEntity: { feedbackType, reason, gmtCreate: this.now() },
    })
    this.tell(
      application,
      '投递有了新的反馈',
      `对方认为暂不合适，${isAwaited ? '原定的面试已取消，' : ''}点击查看原因`,
      refusalPage(id),
    )
  }

  /**
   * Invites the applicant to an interview, or changes the time or note of the invitation. Notes are added to earlier
   * ones, so that the employer needn't repeat the address. The applicant has to accept again only if the time changed.
   */
  invite(id: number, moment: string, note: string) {
    const previous = this.interviews.first({ deliveryId: id })
    const previousState = previous && this.shownInterview(previous).interviewState
    const upcoming = previousState === interviewStates.upcoming ? previous : undefined
    const chosen = moment || (upcoming ? `${upcoming.interviewDate} ${upcoming.interviewTime}` : '')
    const [, interviewDate, interviewTime] = /^(\d{4}-\d\d-\d\d)[T ](\d\d:\d\d)/.exec(chosen) ?? []
    if (!interviewDate || `${interviewDate} ${interviewTime}` < this.now())
      throw new Refusal('请选择一个未来的面试时间')
    const isSameTime = !!upcoming && momentOf(upcoming) === momentOf({ interviewDate, interviewTime })
    // The note of a past interview isn't kept, as the next interview may be at another address.
    const earlierNote = (previousState !== interviewStates.over && previous?.note) || ''
    const isNewNote = !!note && earlierNote.split('\n更新：').at(-1) !== note
    if (isSameTime && !isNewNote)
      throw new Refusal('请选择新的面试时间，或写明有什么变化')

    const application = this.records.updateQuietly(this.setViewed(id), { ifInvited: 1 })
    const invitation = this.interviews.put({ deliveryId: id }, {
      userId: application.userId,
      interviewDate,
      interviewTime,
      note: earlierNote && isNewNote ? `${earlierNote}\n更新：${note}` : earlierNote || note,
      ifRead: 0,
      ifAccept: isSameTime ? upcoming.ifAccept : 0,
      gmtCancel: '',
      cancelType: 0,
      cancelAddedReason: '',
    })
    if (upcoming)
      this.announceChange(application, upcoming, invitation, isNewNote ? note : '')
    else
      this.tell(application, '收到面试邀请', `面试时间：${momentOf(invitation)}`, invitationPage(id))
  }

  /** Tells the applicant that the employer has changed the time of an interview, or only added a note. */
  private announceChange(
    application: StoredJobApplication,
    before: StoredJobInterview,
    after: StoredJobInterview,
    newNote: string,
  ) {
    const isMoved = momentOf(before) !== momentOf(after)
    const page = invitationPage(application.id)
    this.services.messages.markOutdated(application.userId, page, isMoved ? '已改期' : '有更新')
    const title = isMoved ? '面试时间已改' : '面试安排有更新'
    const time = `面试时间：${momentOf(after)}${isMoved ? `（原定${momentOf(before)}）` : ''}`
    this.tell(application, title, newNote ? `${time}\n${newNote}` : time, page)
  }

  /** Accepts an invitation and tells the employer. Fails if the time isn't the one that the user has `seen`. */
  accept(user: User, id: unknown, seen?: SeenTime) {
    const invitation = this.pending(user, id, seen)
    // The user has accepted the invitation before, for example on another device.
    if (invitation.ifAccept)
      return
    this.interviews.update(invitation.id, { ifRead: 1, ifAccept: 1 })
    this.answer(user, invitation, '接受面试邀请', `感谢邀请，我会准时参加。\n面试时间：${momentOf(invitation)}`)
  }

  cancel(user: User, id: number, type = 0, addedReason = '', seen?: SeenTime) {
    const invitation = this.pending(user, id, seen)
    const cancelType = cancelReasons[type] ? type : 0
    const cancelAddedReason = addedReason.slice(0, 200)
    this.interviews.update(invitation.id, { ifRead: 1, gmtCancel: this.now(), cancelType, cancelAddedReason })
    this.records.updateQuietly(this.records.get(invitation.deliveryId)!, { ifInvited: undefined })
    const reason = [cancelReasons[cancelType], cancelAddedReason].filter(Boolean).join('：')
    this.answer(user, invitation, '取消面试', `很抱歉，我不能来参加面试了。\n原定时间：${momentOf(invitation)}\n原因：${reason}`)
  }

  /** The state of an interview: over once its time has passed, cancelled if the employer declined before that. */
  shownInterview(
    { id, userId, deliveryId, gmtCancel: calledOff, ...invitation }: StoredJobInterview,
    now = this.now(),
  ): JobInterview {
    const { deliveryStatus, feedbackInfoEntity: refusal } = this.records.get(deliveryId)!
    const moment = `${invitation.interviewDate} ${invitation.interviewTime}`
    const gmtCancel
      = calledOff || (deliveryStatus === jobApplicationStates.declined && refusal && refusal.gmtCreate < moment ? refusal.gmtCreate : '')
    return {
      ...invitation,
      gmtModify: gmtCancel || invitation.gmtModify,
      deliveryInterviewId: id,
      interviewState: gmtCancel
        ? interviewStates.cancelled
        : moment < now ? interviewStates.over : interviewStates.upcoming,
    }
  }

  /**
   * An interview as the applicant sees it. It counts as over an hour later than for the employer: applicants who are
   * late still see the address, and can still cancel.
   */
  private interviewForApplicant(invitation: StoredJobInterview) {
    const isRefused = this.records.get(invitation.deliveryId)!.deliveryStatus === jobApplicationStates.declined
    const anHourAgo = formatLongDate(addDays(this.services.store.now(), -1 / 24))
    return this.shownInterview(invitation, isRefused ? undefined : anHourAgo)
  }

  /** A user's interviews in one state: upcoming ones by date, past and cancelled ones latest first. */
  interviewsOf(user: User, state: number) {
    const interviews = this.interviews
      .find({ userId: user.id })
      .map(interview => ({ ...this.interviewForApplicant(interview), deliveryId: interview.deliveryId }))
      .filter(({ interviewState }) => interviewState === state)
    const moment = (interview: JobInterview) =>
      state === interviewStates.cancelled ? interview.gmtModify : `${interview.interviewDate} ${interview.interviewTime}`
    interviews.sort((a, b) => (moment(a) < moment(b) ? -1 : 1))
    return state ? interviews.reverse() : interviews
  }

  private pending(user: User, id: unknown, seen: SeenTime = {}) {
    const invitation = requireOwn(this.interviews.get(id), user)
    if (this.interviewForApplicant(invitation).interviewState !== interviewStates.upcoming)
      throw new Refusal('这场面试已经结束或取消')
    const { interviewDate = invitation.interviewDate, interviewTime = invitation.interviewTime } = seen
    if (momentOf(invitation) !== momentOf({ interviewDate, interviewTime }))
      throw new Refusal(`面试时间已改为${momentOf(invitation)}，请确认后再回复`)
    return invitation
  }

  /** Sends the user's answer to the position's current mail address, or to the address that got the application. */
  private answer(user: User, { deliveryId }: StoredJobInterview, what: string, text: string) {
    const { companyJobsId, messageId } = this.records.get(deliveryId)!
    const { resumeEmail, jobName } = this.services.positions.getOrPlaceholder(companyJobsId)
    const letter = this.services.outbox.get(messageId)
    const facts = this.services.coverLetters.facts(user, { attached: letter?.attachments })
    const { Name, 电话: phone, 邮箱: email } = facts
    // The name by which the employer knows the applicant.
    const name = Name && letter?.subject.includes(Name) ? Name : facts.姓名
    const message = `您好：\n我是${name}，应聘${jobName}。${text}\n我的电话：${phone}`
    this.services.outbox.mail(resumeEmail || letter?.to || '', `${what}：${name}，${jobName}`, message, {
      from: { id: user.id, email: email || letter?.replyTo || '' },
      after: messageId,
      page: invitationPage(deliveryId),
    })
  }

  private tell({ userId, companyJobsId }: StoredJobApplication, title: string, text: string, page: string) {
    const position = this.services.positions.getOrPlaceholder(companyJobsId)
    this.services.messages.notify(userId, title, `${companyName(position)} · ${position.jobName}\n${text}`, page)
  }

  private now() {
    return formatLongDate(this.services.store.now())
  }
}
