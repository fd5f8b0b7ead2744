export const tutorStates = {
  /** Has applied to sell services. The staff haven't decided yet. */
  applied: 0,
  /** Sells services, and can also teach lessons. */
  selling: 1,
  /** Only teaches lessons. */
  lecturing: 2,
  /** Has registered to teach lessons. The staff haven't decided yet. */
  registered: 3,
  left: 4,
} as const
export type TutorState = typeof tutorStates[keyof typeof tutorStates]

export const teachingStates = [tutorStates.selling, tutorStates.lecturing]
