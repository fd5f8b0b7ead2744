/*
 * Builds one list of people who could be asked: a few tutors found by the job's name, then
 * community members. Both groups pass the same check, which drops the asker and whoever has
 * already replied to the question.
 */
import type { Answerer } from '@domain/calls/communityPeople'
import type { InterviewInfo, User } from '@domain/records'
import type { Provides, Services } from '..'

declare module '..' {
  interface Services { answerers: Answerers }
}

export const provides: Provides = {
  answerers: services => new Answerers(services),
}

/** The limit leaves room for members who aren't tutors. */
const maxTutors = 3

type Dependencies = Pick<Services, 'communityMembers' | 'interviewReplies' | 'posts' | 'tutorMarket' | 'tutors'>

/** Suggests users who could answer an interview question. */
export class Answerers {
  constructor(private services: Dependencies) {}

  /** Tutors for the question's job, then members who write about it. Without a job, any members. */
  suggest({ id, jobName, topics }: InterviewInfo, asker: User): Answerer[] {
    // The limit applies before `canAnswer`, so fewer tutors may remain; the gaps aren't filled.
    const found = jobName ? this.services.tutorMarket.search({ keyword: jobName }).tutors.slice(0, maxTutors) : []
    // Hits without a tutor record are dropped, as the record supplies the `userId` needed below.
    const tutors = found.flatMap(({ id }) => this.services.tutors.records.get(id) ?? [])
    const members = jobName
      ? this.services.posts.similar({ question: jobName, topics }).filter(({ kind }) => kind !== 'question')
      : this.services.communityMembers.recommended(asker, 50)
    const canAnswer = (userId = 0) => userId !== asker.id && !this.services.interviewReplies.of({ id: userId }, id)
    // Tutors get negative ids, so that tutor 5 (-5) and user 5 can't clash in one list. A member
    // who is also among the tutors found isn't listed twice.
    return [
      ...tutors
        .filter(({ userId }) => canAnswer(userId))
        .map(tutor => ({ id: -tutor.id, tutorInfo: this.services.tutors.shown(tutor) })),
      ...this.services.communityMembers.withProfile(members.map(({ userId }) => userId))
        .filter(userId => canAnswer(userId) && tutors.every(tutor => tutor.userId !== userId))
        .map(userId => ({ id: userId, userHomepageVo: this.services.communityMembers.member({ userId }, asker) })),
    ]
  }
}
