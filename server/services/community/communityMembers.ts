import type { ArticleInfo, Member, QuestionInfo } from '@domain/records'
import type { Provides, Services } from '..'
import { articleKinds, articleStates } from '@domain/community/states'
import { formatDate } from '@domain/dates'
import { identityTypes } from '@domain/people/identityTypes'
import { hasLeftSchool } from '@domain/resumes/studentStatus'
import { canSignIn } from '../people/users'

declare module '..' {
  interface Services { communityMembers: CommunityMembers }
}

export const provides: Provides = {
  communityMembers: services => new CommunityMembers(services),
}

interface User { id: number }

/** How many people are invited to answer a new question, and how many of them are tutors. */
const mostInvited = 8
const mostInvitedTutors = 3

const activityOf = ({ answerNum, articleNum, interviewExpNum, fansNum }: Member) =>
  answerNum + 2 * (articleNum + interviewExpNum) + fansNum

/** Lists members with the numbers of their posts, recommends members, and invites them to answer questions. */
export class CommunityMembers {
  constructor(private services: Pick<Services, 'follows' | 'messages' | 'posts' | 'profiles' | 'store' | 'tutorMarket' | 'tutors' | 'users'>) {}

  /** A member as shown in lists of people. */
  member({ userId }: { userId: number }, viewer?: User): Member {
    const { store, users } = this.services
    const { identityType = '', preferenceIndustry = '' } = users.jobInfo({ id: userId }) ?? {}
    // Users may have left school since they entered that they are students.
    const isFormerStudent = identityType === identityTypes.student
      && hasLeftSchool(users.get(userId) ?? {}, formatDate(store.now()))
    return {
      ...this.services.profiles.shown(userId, viewer)!,
      ...this.postCounts(userId),
      fansNum: this.services.follows.followerCount(userId),
      identityType: isFormerStudent ? '' : identityType,
      // Hidden for employed members, whose colleagues could see in which industry they look for a new job.
      preferenceIndustry: isFormerStudent || identityType === identityTypes.employed ? '' : preferenceIndustry,
    }
  }

  /** The numbers of a member's published posts. */
  postCounts(userId: number) {
    const articles = (from: ArticleInfo['from']) =>
      this.services.store.records('articleInfo').count({ userId, status: articleStates.published, from })
    return {
      answerNum: this.services.posts.records.count({ userId, kind: 'answer' }),
      articleNum: articles(articleKinds.article),
      interviewExpNum: articles(articleKinds.experience),
    }
  }

  /** Members to follow: first those who write about the same topics, then the most active ones. */
  recommended(user: User, most: number) {
    const similarAuthors = this.withSameTopics(user, most)
    const otherAuthors = this.notFollowedYet(user, this.services.posts.bestAuthors())
      .filter(({ userId }) => !similarAuthors.some(member => member.userId === userId))
      .sort((a, b) => activityOf(b) - activityOf(a))
    return [...similarAuthors, ...otherAuthors].slice(0, most)
  }

  /** Members who write about the topics of the user's latest posts. */
  withSameTopics(user: User, most: number) {
    const written = (['articleInfo', 'questionInfo'] as const).flatMap(kind =>
      this.services.store.records(kind).find({ userId: user.id }, { latestFirst: true, limit: 10 }),
    )
    const topics = [...new Set(written.flatMap(({ topics }) => topics))].slice(0, 10)
    // Authors on rare topics first: they have more in common with the user.
    const authors = topics
      .map(topic => this.services.posts.authorsOn(topic, mostInvited))
      .sort((a, b) => a.length - b.length)
    return this.notFollowedYet(user, authors.flat()).slice(0, most)
  }

  /** Leaves out the user and everybody whom they follow already. */
  private notFollowedYet(user: User, userIds: number[]) {
    const followed = new Set([user.id, ...this.services.follows.of(user)])
    return this.withProfile(userIds)
      .filter(userId => !followed.has(userId))
      .map(userId => this.member({ userId }, user))
  }

  /**
   * Invites people to answer a new question: the teacher of its course, tutors for its subject, members who wrote about
   * it, newcomers, and good authors.
   */
  invite(question: QuestionInfo, teacherId?: number) {
    const asker = { id: question.userId }
    const newcomers = this.services.profiles.records
      .find({ ifLogOff: 0 }, { latestFirst: true, limit: 50 })
      .map(({ userId }) => userId)
    const experts = this.services.posts
      .similar(question)
      .filter(({ kind }) => kind !== 'question')
      .map(({ userId }) => userId)
    // Members who can't sign in come last.
    const canBeReached = (userId: number) => {
      const user = this.services.users.get(userId)
      return user && canSignIn(user) ? 1 : 0
    }
    const chosen = this.withProfile([...experts, ...newcomers, ...this.services.posts.bestAuthors()])
      .sort((a, b) => canBeReached(b) - canBeReached(a))
    // A teacher or tutor is invited even without a complete community profile.
    const teachers = teacherId && canBeReached(teacherId) ? [teacherId] : []
    const tutors = this.tutorsFor(question).filter(canBeReached).slice(0, mostInvitedTutors)
    const invitees = [...new Set([...teachers, ...tutors, ...chosen])].filter(userId => userId !== asker.id)
    for (const userId of invitees.slice(0, mostInvited))
      this.services.messages.tell('invitation', { to: userId, by: asker, about: 'question', linkId: question.id })
  }

  /** The best tutors for the subject of a question. Those with the fewest invitations come first. */
  private tutorsFor({ question: keyword }: QuestionInfo) {
    const { messages, tutorMarket, tutors } = this.services
    const best = tutorMarket.search({ keyword }).tutors.slice(0, 30)
    const invitationsOf = (userId: number) => messages.records.count({ userId, kind: 'invitation' })
    return best
      .flatMap(({ id }) => tutors.records.get(id)?.userId ?? [])
      .sort((a, b) => invitationsOf(a) - invitationsOf(b))
  }

  /** Removes duplicates and members without a complete profile. */
  withProfile(userIds: number[]) {
    return [...new Set(userIds)].filter(userId => userId && this.services.profiles.isComplete({ id: userId }))
  }
}
