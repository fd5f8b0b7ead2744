/** Name, profession and which portrait. */
export const tutors: [string, string, number][] = [
  ['Vivian', '互联网公司招聘负责人（示例）', 10],
  ['Leo', '咨询顾问，辅导过两百位应届生（示例）', 6],
  ['Grace', '快消品牌经理（示例）', 7],
]

export const offers: [string, string][] = [
  ['王同学', '星河互动（示例）'],
  ['李同学', '蓝湾银行（示例）'],
  ['张同学', '禾木科技（示例）'],
  ['刘同学', '云杉医疗（示例）'],
  ['何同学', '橙意食品（示例）'],
  ['孙同学', '木棉出行（示例）'],
]
