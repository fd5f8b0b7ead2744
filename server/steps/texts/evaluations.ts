import type { OutlineEntry } from '@domain/outline'
import type { EvaluatedItem, Evaluation } from '@domain/records'
import type { Services } from '../../services'
import { addDays, formatDate } from '@domain/dates'

/** Reads evaluations: stars, days ago, buyer and text. Some of the buyers are sample users of the community. */
export function evaluationsOf({ now, profiles }: Services, about: EvaluatedItem, entries: OutlineEntry[]) {
  return entries.map(({ fields: [stars, days, userName, userEvaluation] }): Parameters<Services['evaluations']['addSamples']>[0][number] => {
    const member = profiles.records.first({ name: userName })
    return {
      about,
      userName,
      ...member?.headImg.startsWith('sample/') && { userId: member.userId },
      userScore: Number(stars),
      userEvaluation,
      ifAnonymous: (userName === '匿名' ? 1 : 0) as Evaluation['ifAnonymous'],
      gmtEvaluation: `${formatDate(addDays(now(), -Number(days)))} 20:00:00`,
    }
  })
}
