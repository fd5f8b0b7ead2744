import type { Flag } from './people'
import type { Stored } from './stored'

/** A user's public profile in the community. The profile is complete once it has a picture and a name. */
export interface UserHomepage extends Stored {
  userId: number
  name: string
  /** Path below `FILE_URL`. */
  headImg: string
  introduction: string
  /** `closedFlag` (-2) if the account is closed. */
  ifLogOff: 0 | -2
  /** The picture above the homepage: a path below `FILE_URL`. */
  backgroundUrlApp?: string
  /** 1: male, 2: female. */
  gender?: 1 | 2 | ''
  nowCityName?: string
  nowCompany?: string
  nowJob?: string
  schoolName?: string
  /** "2" to "9", see `domain/people/communityProfile`. */
  educationBackground?: string
}

/** A user's contacts, and which of them others may see. */
export interface Contacts {
  tel: string
  email: string
  wechat: string
  ifShowTel: Flag
  ifShowEmail: Flag
  ifShowWechat: Flag
}

export interface UserHomepagePrivacy extends Stored, Contacts { userId: number }

/**
 * The profile as another user, the viewer, sees it. `ifFollow`: whether the viewer follows the owner of the profile.
 */
export interface UserHomepageVo extends UserHomepage {
  ifFollow?: boolean
  /** Badges beside the name. Missing on pages that show no badges. */
  ifTutor?: Flag
  ifMember?: Flag
  ifLifeMember?: Flag
}

/** A profile with contacts. Contacts that the owner hides are '', except for the owner. */
export interface WholeProfile extends UserHomepageVo { userHomepagePrivacy: Contacts }
