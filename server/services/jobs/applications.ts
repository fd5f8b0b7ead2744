import type { DeliveryInterview, JobDelivery, JobInfo, StoredDelivery, StoredInterview, User } from '@domain/records'
import type { Provides, Services } from '..'
import type { Records } from '../../store'
import type { Sent } from './enclosures'
import { addDays, dotted, formatLongDate } from '@domain/dates'
import { applicationTitle, cancelReasons, shortJobName } from '@domain/jobs/applications'
import { companyName } from '@domain/jobs/positions'
import { escapeHtml } from '@domain/richText'
import { check, own, Refusal } from '../../refusals'

declare module '../../store' {
  interface Kinds {
    interviewInvitation: StoredInterview
  }
}

declare module '..' {
  interface Services { applications: Applications }
}

export const provides: Provides = {
  applications: services => new Applications(services),
}

const invitationPage = (deliveryId: number) => `/pages/recruitment/interviewDetail?deliveryId=${deliveryId}`
const refusalPage = (deliveryId: number) => `/pages/recruitment/reasonDetail?deliveryId=${deliveryId}`
const momentOf = ({ interviewDate, interviewTime }: Pick<StoredInterview, 'interviewDate' | 'interviewTime'>) =>
  `${dotted(interviewDate)} ${interviewTime}`

/** The time that an answer is for. */
type Seen = Partial<Pick<StoredInterview, 'interviewDate' | 'interviewTime'>>

/** What it builds on. */
type Needed = Pick<
  Services,
  | 'enclosures' | 'jobEmails' | 'jobs' | 'messages' | 'onlineResumes' | 'outbox' | 'store' | 'users'
>

/** Applications: a letter with its enclosures, mailed to the employer, and what becomes of it. */
export class Applications {
  readonly records: Records<StoredDelivery>
  readonly interviews: Records<StoredInterview>

  constructor(private services: Needed) {
    const { store } = services
    this.records = store.records('jobsDelivery')
    this.interviews = store.records('interviewInvitation')
  }

  /**
   * Applies to each of the positions that is open and was not applied for yet, all of them or none. Asking again
   * after a lost answer sends nothing twice. What is `sent` goes along, or else what the user
   * has chosen for all applications.
   */
  async apply(
    user: User,
    ids: unknown[],
    letterId: unknown,
    sent: Sent[] = this.services.enclosures.of(user).defaultList,
  ) {
    const positions = [...new Set(ids.map(Number))].map(id => this.services.jobs.get(id))
    const isNew = ({ id }: JobInfo) => !this.services.jobs.get(id, user).ifDelivery
    const open = positions.filter(position => position.jobStatus || !isNew(position))
    if (!open.length)
      throw new Refusal(positions.length > 1 ? '这些职位都已关闭，没有投递' : '职位已关闭', 410)
    if (open.some(isNew)) {
      const wishes = this.services.users.jobInfo(user)
      check(this.services.onlineResumes.lacking(user, wishes), 422)
      const letter = Number(letterId) > 0 ? this.services.jobEmails.owned(letterId, user) : undefined
      const attachments = await this.services.enclosures.pack(user, sent, open.filter(isNew))
      const lang = letter ? letter.lang : this.services.jobEmails.langOf(attachments)
      const names = [this.services.jobEmails.nameIn(lang, user, attachments), user.userName]
      const from = this.services.jobEmails.sender(user, attachments)
      const wanted = wishes?.preferenceJob.replaceAll(',', '、')
      this.services.store.transaction(() => {
        // Another tap may have been quicker.
        for (const position of open.filter(isNew)) {
          const called = applicationTitle(letter?.emailTitle ?? '', position.jobName, names, lang, wanted)
          const place = this.placeOf(position)
          const title = called.includes(place) ? called : called.replace(shortJobName(position.jobName), `$&（${place}）`)
          const job = place ? `${position.jobName}（${place}）` : position.jobName
          const body
            = letter?.emailBody
              ?? `<p>${escapeHtml(this.services.jobEmails.unwritten(user, attachments, job))}</p>`
          const { id } = this.services.outbox.mail(position.resumeEmail, title, body, {
            ifHtml: true,
            attachments,
            from,
            page: '/pages/recruitment/myDelivery',
          })
          const application = { userId: user.id, companyJobsId: position.id }
          // One that never came gives way: this one is of today.
          this.records.remove(application)
          this.records.insert({ ...application, deliveryStatus: 0, gmtView: '', messageId: id, feedbackInfoEntity: null })
        }
      })
    }
    return { deliveredNum: open.length, closedNum: positions.length - open.length }
  }

  /** The city, for an employer who looks for the same in several. */
  private placeOf({ resumeEmail, jobName, workCity }: JobInfo) {
    const offers = this.services.jobs.records.find({ resumeEmail, jobName, jobStatus: 1 })
    return offers.some(offer => offer.workCity !== workCity) ? workCity : ''
  }

  /** An application with its position, and with what the employer answered. */
  shown({ id, userId, messageId, ifInvited: _, ...delivery }: StoredDelivery, user?: User): JobDelivery {
    const jobsEntity = this.services.jobs.known(delivery.companyJobsId, user)
    const interview = this.interviews.first({ deliveryId: id })
    return {
      ...delivery,
      // Whoever has answered has got it.
      undelivered: delivery.deliveryStatus ? '' : this.services.outbox.undelivered(messageId),
      jobsDeliveryId: id,
      jobsEntity,
      companyEntity: jobsEntity.companyEntity,
      deliveryInterviewEntity: interview ? this.attended(interview) : null,
    }
  }

  /** Looking at an application is part of every answer, and takes back a refusal. */
  private see(id: number) {
    const { userId, deliveryStatus, gmtView } = this.records.get(id)!
    if (deliveryStatus === 2)
      this.services.messages.outdate(userId, refusalPage(id), '已撤回')
    return this.records.update(id, { deliveryStatus: 1, gmtView: gmtView || this.now() })
  }

  /**
   * What the employer decides. Where a refusal was a slip, the interview that it had called off takes place, unless its
   * time has passed.
   */
  look(id: number) {
    const invitation = this.interviews.first({ deliveryId: id })
    const before = invitation && this.shownInterview(invitation)
    const delivery = this.see(id)
    if (before?.interviewState !== 2)
      return
    const { interviewState } = this.shownInterview(invitation!)
    if (interviewState === 1)
      this.interviews.update(invitation!.id, { gmtCancel: before.gmtModify, cancelAddedReason: '招聘方当时认为不合适' })
    else if (!interviewState)
      this.tell(delivery, '面试照常进行', `对方撤回了“不合适”\n面试时间：${momentOf(invitation!)}`, invitationPage(id))
  }

  decline(id: number, feedbackType: number, reason: string) {
    this.see(id)
    const invitation = this.interviews.first({ deliveryId: id })
    const isAwaited = !!invitation && !this.shownInterview(invitation).interviewState
    if (isAwaited)
      this.services.messages.outdate(invitation.userId, invitationPage(id), '已取消')
    const delivery = this.records.update(id, {
      deliveryStatus: 2,
      feedbackInfoEntity: { feedbackType, reason, gmtCreate: this.now() },
    })
    this.tell(
      delivery,
      '投递有了新的反馈',
      `对方认为暂不合适，${isAwaited ? '原定的面试已取消，' : ''}点击查看原因`,
      refusalPage(id),
    )
  }

  /**
   * Invites, or names another time: then it counts as new. What the employer wrote before stays: whoever adds "带身份证"
   * doesn't repeat the address. If the time stays, so does the user's answer.
   */
  invite(id: number, moment: string, note: string) {
    const before = this.interviews.first({ deliveryId: id })
    const state = before && this.shownInterview(before).interviewState
    const awaited = state === 0 ? before : undefined
    const chosen = moment || (awaited ? `${awaited.interviewDate} ${awaited.interviewTime}` : '')
    const [, interviewDate, interviewTime] = /^(\d{4}-\d\d-\d\d)[T ](\d\d:\d\d)/.exec(chosen) ?? []
    if (!interviewDate || `${interviewDate} ${interviewTime}` < this.now())
      throw new Refusal('请选择一个未来的面试时间')
    const isMoved = awaited && momentOf(awaited) !== momentOf({ interviewDate, interviewTime })
    // The next round may be somewhere else.
    const known = (state !== 1 && before?.note) || ''
    const isNews = !!note && known.split('\n更新：').at(-1) !== note
    const news = awaited && isNews ? `\n${note}` : ''
    if (awaited && !isMoved && !news)
      throw new Refusal('请选择新的面试时间，或写明有什么变化')
    const delivery = this.records.note(this.see(id), { ifInvited: 1 })
    const invitation = {
      interviewDate,
      interviewTime,
      note: known && isNews ? `${known}\n更新：${note}` : known || note,
      ifRead: 0,
      ifAccept: awaited && !isMoved ? awaited.ifAccept : 0,
      gmtCancel: '',
      cancelType: 0,
      cancelAddedReason: '',
    } as const
    this.interviews.put({ deliveryId: id }, { ...invitation, userId: delivery.userId })
    const page = invitationPage(id)
    const time = `面试时间：${momentOf(invitation)}`
    if (awaited && isMoved) {
      this.services.messages.outdate(delivery.userId, page, '已改期')
      this.tell(delivery, '面试时间已改', `${time}（原定${momentOf(awaited)}）${news}`, page)
    }
    else if (awaited) {
      this.services.messages.outdate(delivery.userId, page, '有更新')
      this.tell(delivery, '面试安排有更新', `${time}${news}`, page)
    }
    else {
      this.tell(delivery, '收到面试邀请', time, page)
    }
  }

  /** The user's answer to an invitation goes to the employer, too. It is for the time that they have `seen`. */
  accept(user: User, id: unknown, seen?: Seen) {
    const invitation = this.pending(user, id, seen)
    // From another device, say: the employer knows.
    if (invitation.ifAccept)
      return
    this.interviews.update(invitation.id, { ifRead: 1, ifAccept: 1 })
    this.answer(user, invitation, '接受面试邀请', `感谢邀请，我会准时参加。\n面试时间：${momentOf(invitation)}`)
  }

  cancel(user: User, id: number, type = 0, addedReason = '', seen?: Seen) {
    const invitation = this.pending(user, id, seen)
    const cancelType = cancelReasons[type] ? type : 0
    const cancelAddedReason = addedReason.slice(0, 200)
    this.interviews.update(invitation.id, { ifRead: 1, gmtCancel: this.now(), cancelType, cancelAddedReason })
    this.records.note(this.records.get(invitation.deliveryId)!, { ifInvited: undefined })
    const reason = [cancelReasons[cancelType], cancelAddedReason].filter(Boolean).join('：')
    this.answer(user, invitation, '取消面试', `很抱歉，我不能来参加面试了。\n原定时间：${momentOf(invitation)}\n原因：${reason}`)
  }

  /** An interview whose time has passed counts as held. One that was still to come ends with a refusal. */
  shownInterview(
    { id, userId, deliveryId, gmtCancel: calledOff, ...invitation }: StoredInterview,
    now = this.now(),
  ): DeliveryInterview {
    const { deliveryStatus, feedbackInfoEntity: refusal } = this.records.get(deliveryId)!
    const moment = `${invitation.interviewDate} ${invitation.interviewTime}`
    const gmtCancel
      = calledOff || (deliveryStatus === 2 && refusal && refusal.gmtCreate < moment ? refusal.gmtCreate : '')
    return {
      ...invitation,
      gmtModify: gmtCancel || invitation.gmtModify,
      deliveryInterviewId: id,
      interviewState: gmtCancel ? 2 : moment < now ? 1 : 0,
    }
  }

  /**
   * The same for whoever goes there: unless they are refused, it takes an hour. Who comes late looks for the room, and
   * may still call it off.
   */
  private attended(invitation: StoredInterview) {
    const isRefused = this.records.get(invitation.deliveryId)!.deliveryStatus === 2
    const anHourAgo = formatLongDate(addDays(this.services.store.now(), -1 / 24))
    return this.shownInterview(invitation, isRefused ? undefined : anHourAgo)
  }

  /** A user's interviews in one state: the next one first, and of what lies behind the latest. */
  interviewsOf(user: User, state: number) {
    const found = this.interviews
      .find({ userId: user.id })
      .map(one => ({ ...this.attended(one), deliveryId: one.deliveryId }))
      .filter(({ interviewState }) => interviewState === state)
    const moment = (one: DeliveryInterview) =>
      state === 2 ? one.gmtModify : `${one.interviewDate} ${one.interviewTime}`
    found.sort((a, b) => (moment(a) < moment(b) ? -1 : 1))
    return state ? found.reverse() : found
  }

  private pending(user: User, id: unknown, seen: Seen = {}) {
    const invitation = own(this.interviews.get(id), user)
    if (this.attended(invitation).interviewState)
      throw new Refusal('这场面试已经结束或取消')
    const { interviewDate = invitation.interviewDate, interviewTime = invitation.interviewTime } = seen
    if (momentOf(invitation) !== momentOf({ interviewDate, interviewTime }))
      throw new Refusal(`面试时间已改为${momentOf(invitation)}，请确认后再回复`)
    return invitation
  }

  /** The employer writes back to the present address, or else to where they have written before. */
  private answer(user: User, { deliveryId }: StoredInterview, what: string, text: string) {
    const { companyJobsId, messageId } = this.records.get(deliveryId)!
    const { resumeEmail, jobName } = this.services.jobs.known(companyJobsId)
    const letter = this.services.outbox.get(messageId)
    const facts = this.services.jobEmails.facts(user, { enclosed: letter?.attachments })
    const { Name, 电话: phone, 邮箱: email } = facts
    // Employers know the name by which somebody has applied.
    const name = Name && letter?.subject.includes(Name) ? Name : facts.姓名
    const whole = `您好：\n我是${name}，应聘${jobName}。${text}\n我的电话：${phone}`
    this.services.outbox.mail(resumeEmail || letter?.to || '', `${what}：${name}，${jobName}`, whole, {
      from: { id: user.id, email: email || letter?.replyTo || '' },
      after: messageId,
      page: invitationPage(deliveryId),
    })
  }

  private tell({ userId, companyJobsId }: StoredDelivery, title: string, text: string, page: string) {
    const position = this.services.jobs.known(companyJobsId)
    this.services.messages.notify(userId, title, `${companyName(position)} · ${position.jobName}\n${text}`, page)
  }

  private now() {
    return formatLongDate(this.services.store.now())
  }
}
