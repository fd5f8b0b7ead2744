import type { Ambassador, RankedAmbassador, User } from '@domain/records'
import type { Provides, Services } from '..'
import type { Records } from '../../store'
import { addDays, addMonths, dotted, formatDate, formatLongDate } from '@domain/dates'
import { firstFault } from '@domain/forms'
import { ambassadorFields, directions, termMonths } from '@domain/promotion/ambassadors'
import { titleOf } from '@domain/resumes/fileName'
import { check, Refusal } from '../../refusals'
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
type Wish = Pick<Ambassador, 'name' | 'school' | 'wechatId' | 'selectDirection' | 'resumeId' | Answers>
  & Partial<Pick<Ambassador, 'resumeUrl'>>

/** What it builds on. */
type Needed = Pick<
  Services,
  | 'earnings' | 'files' | 'gifts' | 'invitations' | 'resumes' | 'store' | 'users'
>

/** Students who stand up for the app at their school, for a term at a time. */
export class Ambassadors {
  readonly records: Records<Ambassador>

  constructor(private services: Needed) {
    const { store } = services
    this.records = store.records('ambassador')
  }

  application({ id: userId }: { id: number }) {
    return this.records.first({ userId })
  }

  private isServing = ({ gmtEnd }: Ambassador) => gmtEnd >= formatDate(this.services.store.now())

  /** The ambassador that a user is at the moment. */
  of(user: { id: number }) {
    const application = this.application(user)
    return application && this.isServing(application) ? application : undefined
  }

  checked(user: { id: number }) {
    const ambassador = this.of(user)
    if (!ambassador)
      throw new Refusal('您还不是校园大使，请先申请', 403)
    return ambassador
  }

  /** Whoever has never applied, or whose term is over, begins anew. */
  state(user: { id: number }): -1 | Ambassador['state'] {
    const application = this.application(user)
    if (!application)
      return -1
    return this.isServing(application) ? 2 : application.state === 2 ? -1 : application.state
  }

  /** One application for each user: another one takes its place, and a running term goes on meanwhile. */
  apply(user: User, { resumeId, resumeUrl, ...wish }: Wish, inviterDesId = '') {
    const file = resumeId ? undefined : this.services.files.find(resumeUrl, user)
    const direction = directions[wish.selectDirection - 1]
    check(firstFault(ambassadorFields, { ...wish, resumeId: file?.id ?? resumeId, direction }))
    const resume = file
      ? { resumeId: 0, resumeUrl: file.url, resumeName: file.name }
      : {
          resumeId,
          resumeUrl: '',
          resumeName: titleOf(this.services.resumes.owned(resumeId, user), this.services.resumes.basic(resumeId)),
        }
    const application = { ...wish, ...resume, state: 0, refuseReason: '' } as const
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

  /** A new term begins today, or where the running one ends. */
  accept(id: number) {
    const before = this.records.get(id)!
    const { gmtStart, gmtEnd, level } = before
    const goesOn = this.isServing(before)
    // What they still have to take of the running term isn't lost to the next.
    if (goesOn && !before.ifMemberReceive)
      this.takeMembership({ id: before.userId })
    return this.records.update(id, {
      state: 2,
      gmtStart: goesOn ? gmtStart : formatDate(this.services.store.now()),
      gmtEnd: formatDate(addMonths(goesOn ? new Date(gmtEnd) : this.services.store.now(), termMonths)),
      level: goesOn ? level + 1 : 1,
      ifMemberReceive: 0,
    })
  }

  refuse(id: number, refuseReason: string) {
    return this.records.update(id, { state: 1, refuseReason })
  }

  /** Whoever has had enough says so; what they have earned stays theirs. */
  end({ id }: Pick<Ambassador, 'id'>) {
    this.records.update(id, { gmtEnd: formatDate(addDays(this.services.store.now(), -1)) })
  }

  /** The membership of the term, as long as the term. */
  takeMembership(user: { id: number }) {
    const { id, ifMemberReceive } = this.checked(user)
    if (ifMemberReceive)
      throw new Refusal('本任期的会员已经领取过了')
    this.records.update(id, { ifMemberReceive: 1 })
    return this.services.gifts.award(user, { months: termMonths }, '校园大使任期会员')
  }

  /** Who has brought most friends within seven days. */
  ranking(): RankedAmbassador[] {
    const week = this.services.invitations.since(formatLongDate(addDays(this.services.store.now(), -7)))
    const row = (user: User, { level, gmtStart }: Ambassador) => ({
      headImg: user.headImg,
      headImgUrl: null,
      userName: shownName(user),
      regUserNumWeek: week.get(user.id)!,
      level,
      time: `${dotted(gmtStart)}起`,
      rebate: this.services.earnings.rewards(user),
    })
    const serving = this.records
      .find({ userId: [...week.keys()] })
      .filter(this.isServing)
      .sort((a, b) => week.get(b.userId)! - week.get(a.userId)!)
    const ranking: RankedAmbassador[] = []
    for (const ambassador of serving) {
      const user = ranking.length < 10 && this.services.users.get(ambassador.userId)
      if (user)
        ranking.push(row(user, ambassador))
    }
    return ranking
  }
}
