import type { ArticleInfo, Member, QuestionInfo, UserHomepage } from '@domain/records'
import type { Store } from '../../store'
import type { Profiles } from '../people/profiles'
import type { Users } from '../people/users'
import type { Follows } from './follows'
import type { Messages } from './messages'
import type { Posts } from './posts'
import { Holding } from '../../store'

interface User { id: number }

/** How many members are asked to answer a new question. */
const invited = 8

const worth = ({ answerNum, articleNum, interviewExpNum, fansNum }: Member) => answerNum + 2 * (articleNum + interviewExpNum) + fansNum

/** What members have written, and whom it may interest. */
export class Homepages {
  constructor(private store: Store, private users: Users, private profiles: Profiles, private follows: Follows, private messages: Messages, private posts: Posts) {}

  /** A member as lists of people show them. */
  member({ userId }: { userId: number }, viewer?: User): Member {
    const { identityType = '', preferenceIndustry = '' } = this.users.jobInfo({ id: userId }) ?? {}
    return { ...this.profiles.shown(userId, viewer)!, ...this.works(userId), fansNum: this.follows.fans(userId), identityType, preferenceIndustry }
  }

  /** How much of a member's everybody may read. */
  works(userId: number) {
    const articles = (from: ArticleInfo['from']) => this.store.records('articleInfo').count({ userId, status: 1, from })
    return {
      answerNum: this.store.records('questionReply').count({ userId, ifReply: 1 }),
      articleNum: articles(1),
      interviewExpNum: articles(3),
    }
  }

  /** Whom a user may like to follow: those who help others most, first. */
  recommended(user: User, most: number) {
    const followed = new Set(this.follows.of(user))
    return this.helpful(user).filter(({ userId }) => !followed.has(userId)).slice(0, most)
  }

  /** Asks members to answer a new question: those who write about its topics, and then those who help others most. */
  invite(question: QuestionInfo) {
    const asker = { id: question.userId }
    const related = question.topics
      .flatMap(topic => this.posts.records.find({ inFeed: 1, words: new Holding(topic) }, { by: 'worth', latestFirst: true, limit: invited }))
      .filter(({ kind }) => kind !== 'question')
    const chosen = new Set([...related, ...this.helpful(asker)].map(({ userId }) => userId))
    chosen.delete(asker.id)
    for (const userId of [...chosen].slice(0, invited))
      this.messages.tell('invitation', { to: userId, by: asker, about: 'question', linkId: question.id })
  }

  private helpful(user: User) {
    const known = ({ userId, name, headImg }: UserHomepage) => name && headImg && userId !== user.id
    return this.profiles.records.find({ ifLogOff: 0 }, { limit: 200 })
      .filter(known)
      .map(profile => this.member(profile, user))
      .sort((a, b) => worth(b) - worth(a))
  }
}
