/** What tutors are looked for by. */
export const serviceCategories: Record<number, string> = {
  111: '简历修改',
  222: '求职信',
  333: '职业规划',
  444: '面试辅导',
  777: '心理咨询',
  888: '图文咨询',
  999: '1V1方案',
}

/** The standard range, by `serviceFixedId`. */
export const serviceKinds: Record<number, string> = {
  1: '中文简历修改',
  2: '英文简历修改',
  3: '职业规划',
  4: '面试辅导',
  5: '中文求职信修改',
  6: '英文求职信修改',
  7: '心理咨询',
  8: '图文咨询',
  9: '1V1方案',
}

/** By `workYear`: the price of many services follows from it. */
export const workYears: Record<number, string> = {
  1: '在校生（含应届生）',
  2: '1~3年工作经验',
  3: '3~8年工作经验',
  4: '8年以上工作经验',
}
