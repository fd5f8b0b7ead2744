import type { UserHomepageVo } from '@domain/records'

/** Who stands beside a text. Of a closed account nothing more is told. */
export const authorOf = (profile?: UserHomepageVo) =>
  profile && profile.ifLogOff !== -2 ? { ...profile, name: profile.name || 'Velto用户' } : { headImg: '', name: '已注销用户', introduction: '' }
