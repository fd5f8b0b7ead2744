/** `UserJobInfo.identityType`: what users say of themselves. `employed` (职场人) includes people between two jobs. */
export const identityTypes = { student: 1, employed: 2 } as const
