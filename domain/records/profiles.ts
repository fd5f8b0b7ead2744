import type { Flag } from './people'
import type { Stored } from './stored'

/** Who a user is in the community, shown to everyone. It counts as complete with a head image and a nickname. */
export interface UserHomepage extends Stored {
  userId: number
  name: string
  /** Path below `FILE_URL`. */
  headImg: string
  introduction: string
  /** -2 once the account is cancelled. */
  ifLogOff: 0 | -2
  /** The picture above the homepage: a path below `FILE_URL`. */
  backgroundUrlApp?: string
  /** 1 a man, 2 a woman. */
  gender?: 1 | 2 | ''
  nowCityName?: string
  nowCompany?: string
  nowJob?: string
  schoolName?: string
  /** "2" to "9", see `domain/people/communityProfile`. */
  educationBackground?: string
}

/** How a member can be reached, and which of it others may see. */
export interface Contacts {
  tel: string
  email: string
  wechat: string
  ifShowTel: Flag
  ifShowEmail: Flag
  ifShowWechat: Flag
}

export interface UserHomepagePrivacy extends Stored, Contacts { userId: number }

/** The profile as it is shown to somebody: `ifFollow` is that viewer's mark. */
export interface UserHomepageVo extends UserHomepage {
  ifFollow?: boolean
  /** Badges beside the name, where a page shows them. */
  ifTutor?: Flag
  ifMember?: Flag
  ifLifeMember?: Flag
}

/** A profile with contacts. Those that aren't shown to others are empty for everybody but their owner. */
export interface WholeProfile extends UserHomepageVo { userHomepagePrivacy: Contacts }
