import type { Step } from '.'
import { blankTutor } from '../services/tutors/tutors'

/** Tutors used to be a name, a picture and a line. */
export const change: Step = ({ tutors }) => {
  tutors.records.find().forEach(({ id, ...tutor }) => tutors.records.update(id, { ...blankTutor, ...tutor }))
}
