import type { Step } from '.'
import { blankTutor } from '../services/tutors/tutors'

/** Tutors had only a name, a photo and a job. Adds the default values of all newer fields. */
export const change: Step = ({ tutors }) => {
  tutors.records.find().forEach(({ id, ...tutor }) => tutors.records.update(id, { ...blankTutor, ...tutor }))
}
