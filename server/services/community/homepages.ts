import type { ArticleInfo, Member, QuestionInfo } from '@domain/records'
import type { Provides, Services } from '..'
import { formatDate } from '@domain/dates'
import { hasLeftSchool } from '@domain/resumes/besideWork'
import { canSignIn } from '../people/users'

declare module '..' {
  interface Services { homepages: Homepages }
}

export const provides: Provides = {
  homepages: services => new Homepages(services),
}

interface User { id: number }

/** How many are asked to answer a new question, and so many tutors among them. */
const invited = 8
const invitedTutors = 3

const worth = ({ answerNum, articleNum, interviewExpNum, fansNum }: Member) =>
  answerNum + 2 * (articleNum + interviewExpNum) + fansNum

/** What members have written, and whom it may interest. */
export class Homepages {
  constructor(private services: Pick<Services, 'follows' | 'messages' | 'posts' | 'profiles' | 'store' | 'tutorMarket' | 'tutors' | 'users'>) {}

  /** A member as lists of people show them. */
  member({ userId }: { userId: number }, viewer?: User): Member {
    const { store, users } = this.services
    const { identityType = '', preferenceIndustry = '' } = users.jobInfo({ id: userId }) ?? {}
    // Whoever was a student then may have a job by now.
    const isPast = identityType === 1 && hasLeftSchool(users.get(userId) ?? {}, formatDate(store.now()))
    return {
      ...this.services.profiles.shown(userId, viewer)!,
      ...this.works(userId),
      fansNum: this.services.follows.fans(userId),
      identityType: isPast ? '' : identityType,
      // Colleagues would read where somebody who has a job wants to go.
      preferenceIndustry: isPast || identityType === 2 ? '' : preferenceIndustry,
    }
  }

  /** How much of a member's everybody may read. */
  works(userId: number) {
    const articles = (from: ArticleInfo['from']) =>
      this.services.store.records('articleInfo').count({ userId, status: 1, from })
    return {
      answerNum: this.services.posts.records.count({ userId, kind: 'answer' }),
      articleNum: articles(1),
      interviewExpNum: articles(3),
    }
  }

  /** Whom a user may like to follow: those who write about the same, and then those who help others most. */
  recommended(user: User, most: number) {
    const near = this.near(user, most)
    const others = this.strangers(user, this.services.posts.bestAuthors())
      .filter(({ userId }) => !near.some(member => member.userId === userId))
      .sort((a, b) => worth(b) - worth(a))
    return [...near, ...others].slice(0, most)
  }

  /** Who writes about the topics that a user has written about lately. */
  near(user: User, most: number) {
    const written = (['articleInfo', 'questionInfo'] as const).flatMap(kind =>
      this.services.store.records(kind).find({ userId: user.id }, { latestFirst: true, limit: 10 }),
    )
    const topics = [...new Set(written.flatMap(({ topics }) => topics))].slice(0, 10)
    // The rarer a topic, the more its authors have in common.
    const authors = topics
      .map(topic => this.services.posts.authorsOn(topic, invited))
      .sort((a, b) => a.length - b.length)
    return this.strangers(user, authors.flat()).slice(0, most)
  }

  /** Those whom a user doesn't follow yet. */
  private strangers(user: User, userIds: number[]) {
    const followed = new Set([user.id, ...this.services.follows.of(user)])
    return this.known(userIds)
      .filter(userId => !followed.has(userId))
      .map(userId => this.member({ userId }, user))
  }

  /**
   * Asks for answers to a new question: whoever teaches what it is about, tutors who know it, members who write about
   * the same, newcomers, and whoever writes well.
   */
  invite(question: QuestionInfo, teacherId?: number) {
    const asker = { id: question.userId }
    const newcomers = this.services.profiles.records
      .find({ ifLogOff: 0 }, { latestFirst: true, limit: 50 })
      .map(({ userId }) => userId)
    const experts = this.services.posts
      .near(question)
      .filter(({ kind }) => kind !== 'question')
      .map(({ userId }) => userId)
    // Whoever can't sign in only fills the places that are left.
    const reachable = (userId: number) => {
      const user = this.services.users.get(userId)
      return user && canSignIn(user) ? 1 : 0
    }
    const chosen = this.known([...experts, ...newcomers, ...this.services.posts.bestAuthors()])
      .sort((a, b) => reachable(b) - reachable(a))
    // They know it, also without a face in the community yet.
    const teachers = teacherId && reachable(teacherId) ? [teacherId] : []
    const tutors = this.tutorsFor(question).filter(reachable).slice(0, invitedTutors)
    const asked = [...new Set([...teachers, ...tutors, ...chosen])].filter(userId => userId !== asker.id)
    for (const userId of asked.slice(0, invited))
      this.services.messages.tell('invitation', { to: userId, by: asker, about: 'question', linkId: question.id })
  }

  /** The best tutors who know what a question is about: whoever was asked least so far comes first. */
  private tutorsFor({ question: keyword }: QuestionInfo) {
    const { messages, tutorMarket, tutors } = this.services
    const best = tutorMarket.search({ keyword }).tutors.slice(0, 30)
    const asked = (userId: number) => messages.records.count({ userId, kind: 'invitation' })
    return best.flatMap(({ id }) => tutors.records.get(id)?.userId ?? []).sort((a, b) => asked(a) - asked(b))
  }

  /** Each once, as far as they have a face and a name. */
  known(userIds: number[]) {
    return [...new Set(userIds)].filter(userId => userId && this.services.profiles.isComplete({ id: userId }))
  }
}
