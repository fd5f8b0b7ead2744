import type { User } from '@domain/records'
import type { Step } from '.'

/** Of students' accounts that were joined to the one of their phone, nothing stays in the community. */
export const change: Step = ({ profiles, users }) => profiles.records.find({ ifLogOff: 0 })
  .filter(({ userId }) => !users.get(userId))
  .forEach(({ userId }) => profiles.erase({ id: userId } as User))
