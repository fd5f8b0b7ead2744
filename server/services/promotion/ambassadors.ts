import type { Ambassador, RankedAmbassador, User } from '@domain/records'
import type { Provides, Services } from '..'
import type { Records } from '../../store'
import { addDays, addMonths, dottedDate, formatDate, formatLongDate } from '@domain/dates'
import { firstError } from '@domain/forms'
import { ambassadorFields, ambassadorStates, directions, termMonths } from '@domain/promotion/ambassadors'
import { resumeTitle } from '@domain/resumes/fileName'
import { Refusal, refuseIf } from '../../refusals'
import { shownName } from '../people/names'

declare module '../../store' {
  interface Kinds { ambassador: Ambassador }
}

declare module '..' {
  interface Services { ambassadors: Ambassadors }
}

export const provides: Provides = {
  ambassadors: services => new Ambassadors(services),
}

type Answers = 'question1' | 'question2' | 'question3' | 'advice'
type ApplicationForm = Pick<Ambassador, 'name' | 'school' | 'wechatId' | 'selectDirection' | 'resumeId' | Answers>
  & Partial<Pick<Ambassador, 'resumeUrl'>>

type Dependencies = Pick<
  Services,
  | 'earnings' | 'files' | 'gifts' | 'invitations' | 'resumes' | 'store' | 'users'
>

/** Students who represent the app at their school, for one or more terms. */
export class Ambassadors {
  readonly records: Records<Ambassador>

  constructor(private services: Dependencies) {
    const { store } = services
    this.records = store.records('ambassador')
  }

  application({ id: userId }: { id: number }) {
    return this.records.first({ userId })
  }

  private isServing = ({ gmtEnd }: Ambassador) => gmtEnd >= formatDate(this.services.store.now())

  /** The user's application, if they are an ambassador now. */
  of(user: { id: number }) {
    const application = this.application(user)
    return application && this.isServing(application) ? application : undefined
  }

  currentOrThrow(user: { id: number }) {
    const ambassador = this.of(user)
    if (!ambassador)
      throw new Refusal('您还不是校园大使，请先申请', 403)
    return ambassador
  }

  /** The user's current state, one of `ambassadorStates`. */
  state(user: { id: number }): -1 | Ambassador['state'] {
    const { accepted, none } = ambassadorStates
    const application = this.application(user)
    if (!application)
      return none
    return this.isServing(application) ? accepted : application.state === accepted ? none : application.state
  }

  /** Each user has one application. A new application replaces the earlier one, but doesn't end a current term. */
  apply(user: User, { resumeId, resumeUrl, ...form }: ApplicationForm, inviterDesId = '') {
    const file = resumeId ? undefined : this.services.files.find(resumeUrl, user)
    const direction = directions[form.selectDirection - 1]
    refuseIf(firstError(ambassadorFields, { ...form, resumeId: file?.id ?? resumeId, direction }))
    const resume = file
      ? { resumeId: 0, resumeUrl: file.url, resumeName: file.name }
      : {
          resumeId,
          resumeUrl: '',
          resumeName: resumeTitle(this.services.resumes.owned(resumeId, user), this.services.resumes.basic(resumeId)),
        }
    const application = { ...form, ...resume, state: ambassadorStates.submitted, refuseReason: '' } as const
    const inviter = this.services.users.by({ userDesId: inviterDesId })
    return this.records.put({ userId: user.id }, application, {
      ...application,
      gmtStart: '',
      gmtEnd: '',
      level: 0,
      ifMemberReceive: 0,
      inviteUserId: inviter && inviter.id !== user.id ? inviter.id : 0,
    })
  }

  /** Accepts an ambassador for a term, which begins today or when the current term ends. */
  accept(id: number) {
    const before = this.records.get(id)!
    const { gmtStart, gmtEnd, level } = before
    const isRenewal = this.isServing(before)
    // The new term resets `ifMemberReceive`. A free membership that the ambassador hasn't claimed yet is therefore
    // given first.
    if (isRenewal && !before.ifMemberReceive)
      this.takeMembership({ id: before.userId })
    return this.records.update(id, {
      state: ambassadorStates.accepted,
      gmtStart: isRenewal ? gmtStart : formatDate(this.services.store.now()),
      gmtEnd: formatDate(addMonths(isRenewal ? new Date(gmtEnd) : this.services.store.now(), termMonths)),
      level: isRenewal ? level + 1 : 1,
      ifMemberReceive: 0,
    })
  }

  refuse(id: number, refuseReason: string) {
    return this.records.update(id, { state: ambassadorStates.refused, refuseReason })
  }

  /** Ends the term early. The ambassador keeps all earnings. */
  end({ id }: Pick<Ambassador, 'id'>) {
    this.records.update(id, { gmtEnd: formatDate(addDays(this.services.store.now(), -1)) })
  }

  /** Claims the free membership for the current term, which lasts as long as a term. */
  takeMembership(user: { id: number }) {
    const { id, ifMemberReceive } = this.currentOrThrow(user)
    if (ifMemberReceive)
      throw new Refusal('本任期的会员已经领取过了')
    this.records.update(id, { ifMemberReceive: 1 })
    return this.services.gifts.award(user, { months: termMonths }, '校园大使任期会员')
  }

  /** The ambassadors who have invited most users in the last seven days. */
  ranking(): RankedAmbassador[] {
    const aWeekAgo = formatLongDate(addDays(this.services.store.now(), -7))
    const invitedThisWeek = this.services.invitations.countsSince(aWeekAgo)
    const row = (user: User, { level, gmtStart }: Ambassador) => ({
      headImg: user.headImg,
      headImgUrl: null,
      userName: shownName(user),
      regUserNumWeek: invitedThisWeek.get(user.id)!,
      level,
      time: `${dottedDate(gmtStart)}起`,
      rebate: this.services.earnings.rewards(user),
    })
    const serving = this.records
      .find({ userId: [...invitedThisWeek.keys()] })
      .filter(this.isServing)
      .sort((a, b) => invitedThisWeek.get(b.userId)! - invitedThisWeek.get(a.userId)!)
    const ranking: RankedAmbassador[] = []
    for (const ambassador of serving) {
      const user = ranking.length < 10 && this.services.users.get(ambassador.userId)
      if (user)
        ranking.push(row(user, ambassador))
    }
    return ranking
  }
}
