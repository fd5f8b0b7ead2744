/**
 * The products that can be promoted. The key is the first part of an item's id ("course-3"). `words` are the headlines
 * of the two posters, and `mark` is the short text in a circle on both posters.
 */
export const promotedKinds = {
  app: { mark: '简历', words: [['十分钟', '写好一份简历'], ['简历写到第三版', '还是不顺？']] },
  member: { mark: '会员', words: [['翻译、模板、下载', '一次打开'], ['把简历写完', '再去投']] },
  jobMember: { mark: '会员', words: [['找工作这几个月', '课程随便看'], ['想看哪一课', '就看哪一课']] },
  course: { mark: '课程', words: [['一课两分钟', '路上就能听完'], ['第一课免费', '听了再决定']] },
  camp: { mark: '训练营', words: [['一个人总往后拖', '就找一群人'], ['交上去的作业', '有人看，有人回']] },
  project: { mark: '项目', words: [['出去做一件', '真的事'], ['写进简历以前', '先过几天有意思的日子']] },
  tutor: { mark: '导师', words: [['卡住的时候', '找做过的人问一句'], ['想不明白的事', '别一个人闷着']] },
} as const

export type PromotedKind = keyof typeof promotedKinds

/** The tabs of the promotion centre, by the number in its address. */
export const promotionTabs = { selected: 10, coaching: 11, courses: 12, camps: 13, projects: 14, tutors: 15 } as const

/** The names of the tabs in the promotion centre. The tab 求职陪伴 opens a page of its own. */
export const promoteTypes = [
  { id: promotionTabs.selected, name: '精选' },
  { id: promotionTabs.courses, name: '课程' },
  { id: promotionTabs.camps, name: '训练营' },
  { id: promotionTabs.projects, name: '项目' },
  { id: promotionTabs.tutors, name: '导师' },
  { id: promotionTabs.coaching, name: '求职陪伴' },
] as const

/** The values of `type` of an item to promote. */
export const promotedTypes = { membership: 1, course: 2, camp: 3, free: 4, project: 5, tutor: 6 } as const

/** The id of the poster with which ambassadors invite friends. The posters for camps are in `campPosters`. */
export const invitationPosterId = 1

/** Camps with a poster of their own for ambassadors. The key is the poster's id. */
export const campPosters = {
  3: { projectName: '校招冲刺营', text: 'posterSeason', cover: 'project/season.svg', words: ['别再准备了', '今天就投三份'] },
  4: { projectName: '数据分析实战营', text: 'posterData', cover: 'project/data.svg', words: ['二十六万次骑行', '帮一座小城找辆车'] },
  5: { projectName: '产品经理作品营', text: 'posterProduct', cover: 'project/product.svg', words: ['先别做应用', '去找一个正在烦恼的人'] },
} as const
