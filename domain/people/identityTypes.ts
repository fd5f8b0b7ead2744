/**
 * Values of `UserJobInfo.identityType`, which users choose themselves. `employed` (职场人) includes people between two
 * jobs.
 */
export const identityTypes = { student: 1, employed: 2 } as const
