import type { Step } from '.'
import campus from './texts/campus.md?raw'
import { fields } from './texts/company'
import offers from './texts/offers.md?raw'
import { addRecruitments } from './texts/recruitments'

/** Sample offers of before were a name and a company, and new ones take their place. */
export const change: Step = ({ store }) => {
  store.records('offerInfo').remove({})
}

/** The house's own examples of campus recruitments, by companies old and new, and of offers. */
export const fill: Step = (services) => {
  const { store } = services
  addRecruitments(services, campus)

  const above = [['interview', '面试前，先练一遍', '/pages/interview/aiIndex'], ['resume', '好简历，从这里开始', '/pages/packageA/mall/tmplMallNoGeneral']]
  above.forEach(([name, title, jumpUrl]) =>
    store
      .records('banner')
      .insert({ location: 401, ruleId: 0, imgUrl: `banner/${name}.svg`, jumpUrlType: 1, jumpUrl, title }),
  )

  const won = store.records('offerInfo')
  offers.trim().split('\n').forEach((line) => {
    const [name, school, offerCompany, jobName, city, salary] = fields(line.slice(2))
    won.insert({ studentName: `${name}同学`, graduationSchool: school, offerCompany, jobName, city, salary, ifSample: 1 })
  })
}
