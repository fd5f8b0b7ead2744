import type { Member, UserHomepage } from '@domain/records'
import type { Store } from '../../store'
import type { Profiles } from '../people/profiles'
import type { Users } from '../people/users'
import type { Follows } from './follows'

interface User { id: number }

/** What members have written, and how many follow them. */
export class Homepages {
  constructor(private store: Store, private users: Users, private profiles: Profiles, private follows: Follows) {}

  /** A member as lists of people show them. */
  member({ userId }: { userId: number }, viewer?: User): Member {
    const articles = this.store.records('articleInfo')
    const { identityType = '', preferenceIndustry = '' } = this.users.jobInfo({ id: userId }) ?? {}
    return {
      ...this.profiles.shown(userId, viewer)!,
      answerNum: this.store.records('questionReply').count({ userId, ifReply: 1 }),
      articleNum: articles.count({ userId, status: 1, from: 1 }),
      interviewExpNum: articles.count({ userId, status: 1, from: 3 }),
      fansNum: this.follows.fans(userId),
      identityType,
      preferenceIndustry,
    }
  }

  /** Whom a user may like to follow: those who help others most, first. */
  recommended(user: User, most: number) {
    const followed = new Set(this.follows.of(user))
    const worth = ({ answerNum, articleNum, interviewExpNum, fansNum }: Member) => answerNum + 2 * (articleNum + interviewExpNum) + fansNum
    const mayFollow = ({ userId, name, headImg }: UserHomepage) => name && headImg && userId !== user.id && !followed.has(userId)
    return this.profiles.records.find({ ifLogOff: 0 }, { limit: 200 })
      .filter(mayFollow)
      .map(profile => this.member(profile, user))
      .sort((a, b) => worth(b) - worth(a))
      .slice(0, most)
  }
}
