import type { User } from '@domain/records'
import type { Provides, Services } from '..'

declare module '..' {
  interface Services { userLabels: UserLabels }
}

export const provides: Provides = { userLabels: services => new UserLabels(services) }

/** Users as the staff see them. */
export class UserLabels {
  constructor(private services: Pick<Services, 'profiles' | 'resumes' | 'users'>) {}

  /** Many users have given their name only in the community or in a resume, and not in their account. */
  nameOf(user: User) {
    const { profiles, resumes } = this.services
    return user.userName || user.nickName || profiles.records.first({ userId: user.id })?.name || resumes.nameOf(user)
  }

  /** The name, and a phone number or email address. `name` replaces that of the account. */
  of(userId: number, name = '') {
    const user = this.services.users.get(userId)
    return user ? [name || this.nameOf(user), user.tel || user.email].filter(Boolean).join(' ') : '账号已注销'
  }
}
