import type { UserHomepageVo } from '@domain/records'

/** The author as shown next to a post. Closed accounts have neither picture nor name. */
export const authorOf = (profile?: UserHomepageVo) =>
  profile && profile.ifLogOff !== -2 ? { ...profile, name: profile.name || 'Velto用户' } : { headImg: '', name: '已注销用户', introduction: '' }
