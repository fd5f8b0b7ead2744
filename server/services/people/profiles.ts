import type { UserHomepage } from '@domain/records'
import type { Records, Store } from '../../store'

declare module '../../store' {
  interface Kinds {
    userHomepage: UserHomepage
  }
}

/** How users appear in the community. */
export class Profiles {
  readonly records: Records<UserHomepage>

  constructor(store: Store) {
    this.records = store.records('userHomepage')
  }

  /** The user's own profile, which begins empty. */
  of(user: { id: number }) {
    return this.records.first({ userId: user.id })
      ?? this.records.insert({ userId: user.id, name: '', headImg: '', introduction: '', ifLogOff: 0 })
  }

  isComplete(user: { id: number }) {
    const { name, headImg } = this.of(user)
    return !!name.trim() && !!headImg
  }
}
