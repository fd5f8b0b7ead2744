import type { Step } from '.'

/** Renames a sample user whose name contained that of a living writer. */
export const change: Step = ({ profiles, users }) => {
  const profile = profiles.records.first({ name: '许知远行' })
  if (!profile)
    return
  profiles.records.update(profile.id, { name: '徐知行' })
  users.records.update(profile.userId, { nickName: '徐知行' })
}
