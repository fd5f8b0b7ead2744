import type { Answerer } from '@domain/calls/communityPeople'
import type { InterviewInfo, User } from '@domain/records'
import type { Provides } from '..'
import type { Homepages } from '../community/homepages'
import type { TutorMarket } from '../tutors/market'
import type { Tutors } from '../tutors/tutors'
import type { Bank } from './bank'
import type { InterviewReplies } from './replies'

declare module '..' {
  interface Services { answerers: Answerers }
}

export const provides: Provides = {
  answerers: ({ bank, homepages, interviewReplies, tutorMarket, tutors }) =>
    new Answerers(bank, homepages, interviewReplies, tutorMarket, tutors),
}

/** More tutors than these would hide the members who have answered. */
const mostTutors = 3

/** Who may know an answer to a question of interviews. */
export class Answerers {
  constructor(
    private bank: Bank,
    private homepages: Homepages,
    private replies: InterviewReplies,
    private market: TutorMarket,
    private tutors: Tutors,
  ) {}

  /** Tutors of the trade, then those who have answered questions about the same kind of work, then who writes well. */
  to({ id, jobOneId, jobName }: InterviewInfo, asker: User): Answerer[] {
    const near = this.bank.records.find({ jobOneId, status: 1, auditStatus: 1 }, { latestFirst: true, limit: 500 })
    // Some questions have been answered by thousands.
    const answers = near.flatMap(({ id }) =>
      this.replies.records.find({ questionId: id, replyType: 1, status: 1 }, { latestFirst: true, limit: 3 }))
    const trade = jobName ? this.market.search({ keyword: jobName }).slice(0, mostTutors) : []
    const tutors = trade.flatMap(({ id }) => this.tutors.records.get(id) ?? [])
    const members = [
      ...answers.map(({ userId }) => userId),
      ...this.homepages.recommended(asker, 50).map(({ userId }) => userId),
    ]
    const isAsked = (userId = 0) => userId !== asker.id && !this.replies.of({ id: userId }, id)
    return [
      ...tutors
        .filter(({ userId }) => isAsked(userId))
        .map(tutor => ({ id: -tutor.id, tutorInfo: this.tutors.shown(tutor) })),
      ...[...new Set(members)]
        .filter(userId => isAsked(userId) && tutors.every(tutor => tutor.userId !== userId))
        .map(userId => ({ id: userId, userHomepageVo: this.homepages.member({ userId }, asker) })),
    ]
  }
}
