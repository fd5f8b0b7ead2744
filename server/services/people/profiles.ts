import type { Contacts, Draft, UserHomepage, UserHomepagePrivacy, UserHomepageVo } from '@domain/records'
import type { Provides, Services } from '..'
import type { Records } from '../../store'
import { closedFlag } from '@domain/people/closedAccount'

declare module '../../store' {
  interface Kinds {
    userHomepage: UserHomepage
    userHomepagePrivacy: UserHomepagePrivacy
  }
}

declare module '..' {
  interface Services { profiles: Profiles }
}

export const provides: Provides = { profiles: services => new Profiles(services) }

interface User { id: number }

const emptyProfile: Omit<Draft<UserHomepage>, 'userId'> = {
  name: '',
  headImg: '',
  introduction: '',
  ifLogOff: 0,
  backgroundUrlApp: '',
  gender: '',
  nowCityName: '',
  nowCompany: '',
  nowJob: '',
  schoolName: '',
  educationBackground: '',
}

const noContacts: Contacts = { tel: '', email: '', wechat: '', ifShowTel: 0, ifShowEmail: 0, ifShowWechat: 0 }

/** Profiles in the community. Contacts are stored separately, so that lists can't contain them by mistake. */
export class Profiles {
  readonly records: Records<UserHomepage>
  private contacts: Records<UserHomepagePrivacy>

  constructor(private services: Pick<Services, 'follows' | 'store' | 'users'>) {
    const { store } = services
    this.records = store.records('userHomepage')
    this.contacts = store.records('userHomepagePrivacy')
  }

  /** The user's own profile, which is created if necessary. */
  of(user: User) {
    return this.records.first({ userId: user.id }) ?? this.records.insert({ ...emptyProfile, userId: user.id })
  }

  isComplete(user: User) {
    const { name, headImg } = this.of(user)
    return !!name.trim() && !!headImg
  }

  /** A member's profile as others see it. */
  shown(userId: number, viewer?: User): UserHomepageVo | undefined {
    const profile = this.records.first({ userId })
    return profile && { ...profile, ifFollow: this.services.follows.has(viewer, userId) }
  }

  /** The profile as shown beside a post: `shown` with the badges for tutors and members. */
  author(userId: number, viewer?: User): UserHomepageVo | undefined {
    const profile = this.shown(userId, viewer)
    const { ifTutor = 0, ifMember = 0, ifLifeMember = 0 } = this.services.users.get(userId) ?? {}
    return profile && { ...profile, ifTutor, ifMember, ifLifeMember }
  }

  /** All contacts, for their owner. */
  contactsOf(user: User): Contacts {
    const { tel, email, wechat, ifShowTel, ifShowEmail, ifShowWechat }
      = this.contacts.first({ userId: user.id }) ?? noContacts
    return { tel, email, wechat, ifShowTel, ifShowEmail, ifShowWechat }
  }

  /** The contacts that others may see. */
  contactsShownOf(user: User): Contacts {
    const { tel, email, wechat, ...shown } = this.contactsOf(user)
    return { ...shown, tel: shown.ifShowTel ? tel : '', email: shown.ifShowEmail ? email : '', wechat: shown.ifShowWechat ? wechat : '' }
  }

  changeContacts(user: User, changes: Partial<Contacts>) {
    this.contacts.put({ userId: user.id }, changes, noContacts)
  }

  /** Clears the profile of a closed account, and marks it as closed. */
  erase(user: User) {
    this.records.update(this.of(user).id, { ...emptyProfile, ifLogOff: closedFlag })
    this.contacts.remove({ userId: user.id })
    this.services.follows.erase(user)
  }
}
