/**
 * Values of `Position.jobType` and of `jobType` in the user's job preferences. Their names for users are in `jobTypes`.
 */
export const jobTypeCodes = { fullTime: 1, internship: 2, partTime: 3, campus: 4 } as const

/** Values of `Position.jobStatus`. */
export const positionStates = { closed: 0, open: 1 } as const

/** Values of `StoredJobApplication.deliveryStatus`: what the employer has done with the application. */
export const jobApplicationStates = { unseen: 0, viewed: 1, declined: 2 } as const

/** Values of `JobInterview.interviewState`. */
export const interviewStates = { upcoming: 0, over: 1, cancelled: 2 } as const

/** Values of `StoredCampus.applyType`: whether students apply by mail or on the company's website. */
export const applyTypes = { mail: 1, website: 2 } as const

/** Values of `FileCollection.fileType` for attachments. Resumes are converted to PDF when the mail is sent. */
export const attachmentTypes = { file: 0, resume: 33 } as const

/** Error codes for job applications that the server refuses. They tell the app what to do next. */
export const applicationRefusals = {
  /** The positions were closed, or belong to the user's current employer. The app must reload its list of positions. */
  outdatedList: 410,
  /** The online resume lacks something that employers need. */
  incompleteResume: 422,
} as const

/** Values of `ListedCampus.deadlineType`: whether students can apply for a campus recruitment today. */
export const campusStates = { open: 0, closingSoon: 1, upcoming: 2, closed: -1 } as const
