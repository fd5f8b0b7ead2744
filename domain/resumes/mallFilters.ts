/** Sort orders in the template store. */
export const mallSorts = [{ id: 1, name: '热门推荐' }, { id: 2, name: '最新上架' }, { id: 3, name: '收藏最多' }] as const

export const anyLanguage = 3
export const mallLanguages = [{ id: anyLanguage, name: '语言不限' }, { id: 0, name: '中文' }, { id: 1, name: '英文' }] as const

/** Regions for browsing schools. 海外 contains all schools abroad. */
export const schoolRegions = ['华北', '东北', '华东', '华中', '华南', '西南', '西北', '港澳台', '海外'] as const
