/** The values of `categoryId`, the category of a tutor's service. */
export const categoryIds = {
  resumes: 111,
  letters: 222,
  careers: 333,
  interviews: 444,
  counselling: 777,
  questions: 888,
  coaching: 999,
} as const

/** The values of `serviceFixedId` for standard services. Custom services have 0. */
export const standardIds = {
  chineseResume: 1,
  englishResume: 2,
  careerPlanning: 3,
  interview: 4,
  chineseLetter: 5,
  englishLetter: 6,
  counselling: 7,
  question: 8,
  coaching: 9,
} as const

/** The values of `serviceType`. */
export const serviceTypes = { revision: 0, meeting: 1, question: 2 } as const

/** The values of `serviceType` for a whole order. Only standard services are ordered without choosing a tutor. */
export const tutorOrderTypes = { standard: 0, ofTutor: 1, question: 2 } as const
