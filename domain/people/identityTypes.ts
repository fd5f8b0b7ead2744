/** `UserJobInfo.identityType`: what users say of themselves. */
export const identityTypes = { student: 1, employed: 2 } as const
