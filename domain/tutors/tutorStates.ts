export const tutorStates = {
  /** The tutor has applied to sell services, and the staff haven't decided yet. */
  applied: 0,
  /** The tutor sells services, and can also teach lessons. */
  selling: 1,
  /** The tutor only teaches lessons. */
  lecturing: 2,
  /** The tutor has registered to teach lessons, and the staff haven't decided yet. */
  registered: 3,
  left: 4,
} as const
export type TutorState = typeof tutorStates[keyof typeof tutorStates]

export const teachingStates = [tutorStates.selling, tutorStates.lecturing]
