/** `Position.jobType`, also in the user's job preferences. Names for users are in `jobTypes`. */
export const jobTypeCodes = { fullTime: 1, internship: 2, partTime: 3, campus: 4 } as const

/** `Position.jobStatus`. */
export const positionStates = { closed: 0, open: 1 } as const

/** `StoredJobApplication.deliveryStatus`: what the employer has done with an application. */
export const jobApplicationStates = { unseen: 0, viewed: 1, declined: 2 } as const

/** `JobInterview.interviewState`. */
export const interviewStates = { upcoming: 0, over: 1, cancelled: 2 } as const

/** `StoredCampus.applyType`: where students apply. */
export const applyTypes = { mail: 1, website: 2 } as const

/** `FileCollection.fileType` of attachments. A resume is printed when the mail is sent. */
export const attachmentTypes = { file: 0, resume: 33 } as const

/** Codes of refused applications, by which the app knows what to do next. */
export const applicationRefusals = {
  /** The positions were closed, or belong to the user's current employer. The list must be loaded again. */
  outdatedList: 410,
  /** The online resume lacks something that employers need. */
  incompleteResume: 422,
} as const

/** `ListedCampus.deadlineType`: whether a campus recruitment takes applications today. */
export const campusStates = { open: 0, closingSoon: 1, upcoming: 2, closed: -1 } as const
