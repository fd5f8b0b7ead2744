import type { Answerer } from '@domain/calls/communityPeople'
import type { InterviewInfo, User } from '@domain/records'
import type { Provides, Services } from '..'

declare module '..' {
  interface Services { answerers: Answerers }
}

export const provides: Provides = {
  answerers: services => new Answerers(services),
}

/** More tutors than these would hide the members. */
const mostTutors = 3

/** What it builds on. */
type Needed = Pick<Services, 'homepages' | 'interviewReplies' | 'posts' | 'tutorMarket' | 'tutors'>

/** Who may know an answer to a question of interviews. */
export class Answerers {
  constructor(private services: Needed) {}

  /** Tutors of the trade, then those who write about it. What is asked whatever the job, anybody may know. */
  to({ id, jobName, topics }: InterviewInfo, asker: User): Answerer[] {
    const trade = jobName ? this.services.tutorMarket.search({ keyword: jobName }).tutors.slice(0, mostTutors) : []
    const tutors = trade.flatMap(({ id }) => this.services.tutors.records.get(id) ?? [])
    const members = jobName
      ? this.services.posts.near({ question: jobName, topics }).filter(({ kind }) => kind !== 'question')
      : this.services.homepages.recommended(asker, 50)
    const isAsked = (userId = 0) => userId !== asker.id && !this.services.interviewReplies.of({ id: userId }, id)
    return [
      ...tutors
        .filter(({ userId }) => isAsked(userId))
        .map(tutor => ({ id: -tutor.id, tutorInfo: this.services.tutors.shown(tutor) })),
      ...this.services.homepages.known(members.map(({ userId }) => userId))
        .filter(userId => isAsked(userId) && tutors.every(tutor => tutor.userId !== userId))
        .map(userId => ({ id: userId, userHomepageVo: this.services.homepages.member({ userId }, asker) })),
    ]
  }
}
