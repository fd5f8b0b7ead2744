/** English name, job, and number of the portrait. */
export const tutors: [string, string, number][] = [
  ['Vivian', '互联网公司招聘负责人（示例）', 10],
  ['Leo', '咨询顾问，辅导过两百位应届生（示例）', 6],
  ['Grace', '快消品牌经理（示例）', 7],
]
