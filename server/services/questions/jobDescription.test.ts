/*
 * Builds descriptions for job names from nurse to headmaster and matches each against a pattern of
 * what must or mustn't appear. A second test runs `requirementsIn` on one numbered posting.
 */
import { expect, it } from 'vitest'
import { describeJob } from './jobDescription'
import { requirementsIn } from './requirements'

it.each([
  ['护士', '1年以内', /静脉穿刺.+持有护士执业证书/s],
  ['程序员', '3-5年', /编写业务模块.+三至五年.+Git.+证书更好/s],
  // Students don't have the certificate yet.
  ['实习护士', '在校生', /静脉穿刺.+在校学生(?!.*证书)/s],
  ['货车司机', '10年以上', /^(?!.*(?:团队|小组)).+驾驶证/s],
  ['打杂', '', /导师带领/],
  // 研究员 exists in many fields.
  ['研究员', '3-5年', /^(?!.*证券).+独立完成研究员的日常工作/s],
  ['导购', '', /顾客|客户/],
  ['校长', '5-10年', /^(?!.*导师).+独立完成校长的日常工作/s],
])('the description for %s (%s) suits the job', (jobName, workYear, expected) => {
  const text = describeJob({ jobName, companyName: '', workYear })
  expect(text).toMatch(expected)
  expect(text).not.toMatch(/[{}]|undefined/)
})

it('requirements don\'t include preferences, degrees, age and years', () => {
  // Years are cut off and the rest is kept: 3年以上钣金经验 becomes 钣金经验. In 3.5吨叉车 the number is a
  // weight, so it stays.
  expect(requirementsIn('岗位职责：能够接待客户。任职要求：1. 熟悉 Excel 透视表\n2. 有展会经验优先\n3. 会用剪辑软件，没有也可以学\n4. 具备沟通能力\n5. 有3年以上相关经验，能带新人\n6. 一年以上工作经验\n（7）3年以上钣金经验\n8. 年龄25-35岁，具备亲和力\n9. 硕士，或本科加三年经验\n（10）3.5吨叉车驾驶经验'))
    .toEqual(['熟悉 Excel 透视表', '具备沟通能力', '能带新人', '钣金经验', '3.5吨叉车驾驶经验'])
})
