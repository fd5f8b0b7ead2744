import type { Stored, User, UserJobInfo } from '@domain/records'
import type { Provides, Services } from '..'
import type { Records } from '../../store'
import { addDays, formatDate, formatLongDate, parseDate } from '@domain/dates'
import { companyName, salaryText } from '@domain/jobs/positions'
import { identityTypes } from '@domain/people/identityTypes'
import { hasLeftSchool } from '@domain/resumes/studentStatus'
import { industryTree, mainIndustry } from '@domain/tables/industries'

interface Subscriber extends Stored {
  userId: number
  /** The ids of positions that the user was invited to apply for. */
  jobs: number[]
  /**
   * The user was subscribed to mails about campus recruitments by their membership, and may have unsubscribed since.
   */
  byMembership?: boolean
}

/** A batch of users to notify about new campus recruitments, by the ids of their job preferences. */
interface CampusNewsBatch extends Stored { campusIds: number[], wishIds: number[] }

declare module '../../store' {
  interface Kinds {
    subscriber: Subscriber
    campusRound: CampusNewsBatch
  }
}

declare module '..' {
  interface Services { subscriptions: Subscriptions }
}

export const provides: Provides = {
  subscriptions: services => new Subscriptions(services),
}

/** The number of users in a batch. */
const batchSize = 50

interface News { title: string, text: string, page: string }

type Dependencies = Pick<
  Services,
  | 'address' | 'campus' | 'deadlines' | 'positions' | 'memberships' | 'messages' | 'outbox' | 'store'
  | 'users'
>

/** Notifies users about positions and campus recruitments, by mail, by message, or both. */
export class Subscriptions {
  private records: Records<Subscriber>
  private batches: Records<CampusNewsBatch>

  constructor(private services: Dependencies) {
    const { store, deadlines, memberships, users } = services
    this.records = store.records('subscriber')
    this.batches = store.records('campusRound')
    deadlines.on('campusNews', () => this.createBatches(), { isNews: true })
    deadlines.on('campusRound', id => this.notifyAboutCampus(id), { isNews: true })
    deadlines.on('invitation', (userId) => {
      const user = users.get(userId)
      // An invitation is due at the time of day at which the user subscribed. At night, it is postponed hour by hour.
      const isNight = /^(?:2[23]|0[0-7])/.test(formatLongDate(store.now()).slice(11))
      if (isNight)
        deadlines.set('invitation', userId, addDays(store.now(), 1 / 24))
      else if (user)
        this.invite(user)
    }, { isNews: true })
    memberships.onJobMembershipStart.push(user => this.subscribeMember(user))
  }

  private today = () => formatDate(this.services.store.now())

  /** Invites the user to apply for a matching position, and for another one every week. */
  invite(user: User) {
    const preferences = this.services.users.jobInfo(user)
    if (!preferences || !(preferences.ifPushByWechat || preferences.ifPushByEmail))
      return
    this.services.deadlines.set('invitation', user.id, addDays(this.services.store.now(), 7))
    // Without an address for mails, the invitation would be lost.
    if (!preferences.ifPushByWechat && !user.email)
      return
    const pageOf = (id: number) => `/pages/job/invitationDelivery?jobId=${id}`
    const { id, jobs } = this.subscriber(user)
    const linkedPages = new Set(this.services.messages.records.find({ userId: user.id }).map(({ page }) => page))
    const invited = this.services.positions
      .matchingIds(preferences.preferenceJob.split(','), user)
      .find(id => !jobs.includes(id) && !linkedPages.has(pageOf(id)))
    if (!invited)
      return
    this.records.update(id, { jobs: [...jobs, invited] })
    const position = this.services.positions.get(invited)
    const text = `${companyName(position)} · ${position.jobName}\n${position.workCity} · ${salaryText(position)}`
    this.send(user, { title: `有职位邀请您投递${position.ifSample ? '（示例）' : ''}`, text, page: pageOf(invited) }, preferences.ifPushByWechat, preferences.ifPushByEmail)
  }

  /** Subscribes members who are still at school to mails about campus recruitments, as part of their membership. */
  subscribeMember({ id }: { id: number }) {
    const user = this.services.users.get(id)!
    const preferences = this.services.users.jobInfo(user)
    const subscriber = this.subscriber(user)
    const isAtSchool = preferences?.identityType === identityTypes.student && !hasLeftSchool(user, this.today())
    if (!user.ifCourseMember || !isAtSchool || subscriber.byMembership)
      return
    this.records.update(subscriber.id, { byMembership: true })
    const followIndustry = followedIndustries(preferences)
    const industries = preferences.ifCampusPush ? {} : { followIndustry }
    this.services.users.changeJobInfo(user, { ifCampusPushEmail: 1, ...industries })
    if (!user.email) {
      const text = '您的求职会员包括校招信息邮件推送，绑定邮箱以后就会收到。'
      this.services.messages.notify(id, '绑定邮箱，接收校招信息', text, '/pages/user/set/accountSecurity')
    }
  }

  /** Adapts a member's subscribed industries to new preferences, unless they have chosen the industries themselves. */
  adaptFollowedIndustries(user: User, before?: UserJobInfo | null) {
    const preferences = this.services.users.jobInfo(user)
    if (!before || !preferences || !this.subscriber(user).byMembership)
      return
    if (preferences.followIndustry !== followedIndustries(before))
      return
    this.services.users.changeJobInfo(user, { followIndustry: followedIndustries(preferences) })
  }

  /** Schedules the news about campus recruitments for nine o'clock tomorrow morning. */
  scheduleCampusNews() {
    const tomorrow = formatDate(addDays(this.services.store.now(), 1))
    this.services.deadlines.set('campusNews', 0, parseDate(`${tomorrow} 09:00:00`))
  }

  private createBatches() {
    this.scheduleCampusNews()
    const campusIds = this.services.campus.takeNewlyOpened().map(({ id }) => id)
    const { jobInfos } = this.services.users
    const channels = [{ ifCampusPush: 1 }, { ifCampusPushEmail: 1 }] as const
    const wishIds = campusIds.length ? [...new Set(channels.flatMap(channel => jobInfos.ids(channel, 'id')))] : []
    while (wishIds.length) {
      const { id } = this.batches.insert({ campusIds, wishIds: wishIds.splice(0, batchSize) })
      this.services.deadlines.set('campusRound', id, this.services.store.now())
    }
  }

  private notifyAboutCampus(roundId: number) {
    const { campus, users } = this.services
    const { campusIds, wishIds } = this.batches.get(roundId)!
    this.batches.remove({ id: roundId })
    const news = campus.records.find({ id: campusIds }).map(({ id }) => campus.listed(id))
    for (const preferences of users.jobInfos.find({ id: wishIds })) {
      const user = users.get(preferences.userId)
      const industries = industriesOf(preferences)
      const begun = news.filter(({ companyInfo }) => industries.includes(mainIndustry(companyInfo?.industryName ?? '')))
      if (!user || !begun.length)
        continue
      const names = begun.slice(0, 3).map(({ campusTitle, ifSample }) => `${campusTitle}${ifSample ? '（示例）' : ''}`)
      const text = `${names.join('、')}${begun.length > 3 ? `等${begun.length}家` : ''}正在接受投递`
      const [{ companyId, id: campusId }] = begun
      const page = begun.length > 1 ? '/pages/recruitment/campus' : `/pages/recruitment/campusInfo?companyId=${companyId}&campusId=${campusId}`
      this.send(user, { title: '您订阅的行业有新的网申', text, page }, preferences.ifCampusPush, preferences.ifCampusPushEmail)
    }
  }

  private subscriber({ id: userId }: User) {
    return this.records.first({ userId }) ?? this.records.insert({ userId, jobs: [] })
  }

  private send({ id, email }: User, { title, text, page }: News, byMessage: unknown, byMail: unknown) {
    if (byMessage)
      this.services.messages.notify(id, title, text, page)
    if (byMail && email)
      this.services.outbox.mail(email, title, `${text}\n\n查看：${this.services.address.link(page)}\n不想再收到，可以在订阅管理里关闭：${this.services.address.link('/pages/user/set/subscribe')}`, { isNews: true })
  }
}

/** The ids of the industry groups in the user's preferences, or "0" for all. */
function followedIndustries({ preferenceIndustry }: UserJobInfo) {
  const goals = preferenceIndustry.split(',').map(mainIndustry)
  return industryTree.filter(({ label }) => goals.includes(label)).map(({ id }) => id).join(',') || '0'
}

/** The subscribed industry groups; "0" stands for all. */
function industriesOf({ followIndustry }: UserJobInfo) {
  const ids = followIndustry.split(',')
  return industryTree.filter(({ id }) => followIndustry === '0' || ids.includes(String(id))).map(({ label }) => label)
}
