import type { ArticleInfo, Member, QuestionInfo } from '@domain/records'
import type { Provides } from '..'
import type { Store } from '../../store'
import type { Profiles } from '../people/profiles'
import type { Users } from '../people/users'
import type { Follows } from './follows'
import type { Messages } from './messages'
import type { Posts } from './posts'

declare module '..' {
  interface Services { homepages: Homepages }
}

export const provides: Provides = {
  homepages: ({ store, users, profiles, follows, messages, posts }) =>
    new Homepages(store, users, profiles, follows, messages, posts),
}

interface User { id: number }

/** How many members are asked to answer a new question. */
const invited = 8

const worth = ({ answerNum, articleNum, interviewExpNum, fansNum }: Member) =>
  answerNum + 2 * (articleNum + interviewExpNum) + fansNum

/** What members have written, and whom it may interest. */
export class Homepages {
  constructor(
    private store: Store,
    private users: Users,
    private profiles: Profiles,
    private follows: Follows,
    private messages: Messages,
    private posts: Posts,
  ) {}

  /** A member as lists of people show them. */
  member({ userId }: { userId: number }, viewer?: User): Member {
    const { identityType = '', preferenceIndustry = '' } = this.users.jobInfo({ id: userId }) ?? {}
    return {
      ...this.profiles.shown(userId, viewer)!,
      ...this.works(userId),
      fansNum: this.follows.fans(userId),
      identityType,
      preferenceIndustry,
    }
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

  /** Whom a user may like to follow: those who write about the same, and then those who help others most. */
  recommended(user: User, most: number) {
    const near = this.near(user, most)
    const others = this.strangers(user, this.posts.bestAuthors())
      .filter(({ userId }) => !near.some(member => member.userId === userId))
      .sort((a, b) => worth(b) - worth(a))
    return [...near, ...others].slice(0, most)
  }

  /** Who writes about the topics that a user has written about lately. */
  near(user: User, most: number) {
    const written = (['articleInfo', 'questionInfo'] as const).flatMap(kind =>
      this.store.records(kind).find({ userId: user.id }, { latestFirst: true, limit: 10 }),
    )
    const topics = [...new Set(written.flatMap(({ topics }) => topics))].slice(0, 10)
    // The rarer a topic, the more its authors have in common.
    const authors = topics.map(topic => this.posts.authorsOn(topic, invited)).sort((a, b) => a.length - b.length)
    return this.strangers(user, authors.flat()).slice(0, most)
  }

  /** Those whom a user doesn't follow yet. */
  private strangers(user: User, userIds: number[]) {
    const followed = new Set([user.id, ...this.follows.of(user)])
    return this.known(userIds)
      .filter(userId => !followed.has(userId))
      .map(userId => this.member({ userId }, user))
  }

  /** Asks members to answer a new question: those who write about the same, newcomers, and whoever writes well. */
  invite(question: QuestionInfo) {
    const asker = { id: question.userId }
    const newcomers = this.profiles.records
      .find({ ifLogOff: 0 }, { latestFirst: true, limit: 50 })
      .map(({ userId }) => userId)
    const experts = this.posts.near(question).filter(({ kind }) => kind !== 'question').map(({ userId }) => userId)
    const all = [...experts, ...newcomers, ...this.posts.bestAuthors()]
    // The invented members of a new house have no way to sign in: they only fill the places that are left.
    const reachable = (userId: number) => {
      const user = this.users.get(userId)
      return user?.tel || user?.email || user?.bindingWechat ? 1 : 0
    }
    const chosen = this.known(all)
      .filter(userId => userId !== asker.id)
      .sort((a, b) => reachable(b) - reachable(a))
    for (const userId of chosen.slice(0, invited))
      this.messages.tell('invitation', { to: userId, by: asker, about: 'question', linkId: question.id })
  }

  /** Each once, as far as they have a face and a name. */
  private known(userIds: number[]) {
    return [...new Set(userIds)].filter(userId => this.profiles.isComplete({ id: userId }))
  }
}
