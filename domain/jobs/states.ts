/** `Position.jobType`, also in the user's job preferences. Names for users are in `jobTypes`. */
export const jobTypeCodes = { fullTime: 1, internship: 2, partTime: 3, campus: 4 } as const

/** `StoredJobApplication.deliveryStatus`: what the employer has done with an application. */
export const jobApplicationStates = { unseen: 0, viewed: 1, declined: 2 } as const

/** `JobInterview.interviewState`. */
export const interviewStates = { upcoming: 0, over: 1, cancelled: 2 } as const

/** `ListedCampus.deadlineType`: whether a campus recruitment takes applications today. */
export const campusStates = { open: 0, closingSoon: 1, upcoming: 2, closed: -1 } as const
