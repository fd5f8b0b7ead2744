/** Name, profession and which portrait. */
export const tutors: [string, string, number][] = [
  ['Vivian', '互联网公司招聘负责人', 10],
  ['Leo', '咨询顾问，辅导过两百位应届生', 6],
  ['Grace', '快消品牌经理', 7],
]

/**
 * Student, then company as plain text: a name here needn't occur among the companies of the
 * positions.
 */
export const offers: [string, string][] = [
  ['王同学', '星河互动'],
  ['李同学', '蓝湾银行'],
  ['张同学', '禾木科技'],
  ['刘同学', '云杉医疗'],
  ['何同学', '橙意食品'],
  ['孙同学', '木棉出行'],
]
