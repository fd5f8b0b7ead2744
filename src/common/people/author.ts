import type { UserHomepageVo } from '@domain/records'
import { closedFlag } from '@domain/people/closedAccount'

/** The author as shown next to a post. Closed accounts have neither picture nor name. */
export const authorOf = (profile?: UserHomepageVo) =>
  profile && profile.ifLogOff !== closedFlag ? { ...profile, name: profile.name || 'Velto用户' } : { headImg: '', name: '已注销用户', introduction: '' }
