/** Orders in which the mall lists its templates. */
export const mallSorts = [{ id: 1, name: '热门推荐' }, { id: 2, name: '最新上架' }, { id: 3, name: '收藏最多' }] as const

export const mallLanguages = [{ id: 3, name: '语言不限' }, { id: 0, name: '中文' }, { id: 1, name: '英文' }] as const
