import type { Step } from '.'
import campus from './texts/campus.md?raw'
import { fields } from './texts/company'
import offers from './texts/offers.md?raw'
import { addRecruitments } from './texts/recruitments'

/** The first sample job offers had only a name and a company. `fill` replaces them. */
export const change: Step = ({ store }) => {
  store.records('offerInfo').remove({})
}

/** Adds sample campus recruitments, the carousel above them, and sample job offers that graduates got. */
export const fill: Step = (services) => {
  const { store } = services
  addRecruitments(services, campus)

  const banners = [['interview', '面试前，先练一遍', '/pages/interview/aiIndex'], ['resume', '好简历，从这里开始', '/pages/packageA/mall/tmplMallNoGeneral']]
  banners.forEach(([name, title, jumpUrl]) =>
    store
      .records('banner')
      .insert({ location: 401, ruleId: 0, imgUrl: `banner/${name}.svg`, jumpUrlType: 1, jumpUrl, title }),
  )

  const offerRecords = store.records('offerInfo')
  offers.trim().split('\n').forEach((line) => {
    const [name, school, offerCompany, jobName, city, salary] = fields(line.slice(2))
    offerRecords.insert({ studentName: `${name}同学`, graduationSchool: school, offerCompany, jobName, city, salary, ifSample: 1 })
  })
}
