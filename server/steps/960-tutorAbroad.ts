import type { Step } from '.'

/**
 * In databases from before tutors could live abroad, no sample tutor does, so orders for 海外导师 find nobody. Leo moves
 * to Singapore, where he lives in new databases. If `ifAbroad` is set, the staff have already decided where he lives.
 */
export const change: Step = ({ tutors: { records } }) =>
  records.find({ tutorNameEn: 'Leo', tutorName: '黎越', ifAbroad: null })
    .forEach(({ id }) => records.update(id, { cities: ['新加坡'], ifAbroad: 1 }))
