import type { Step } from '.'
import { addDays, formatDate } from '@domain/dates'
import { companyTypes } from '@domain/jobs/campus'
import { html } from '@domain/marked'
import campus from './texts/campus.md?raw'
import { companyIn, fields } from './texts/company'
import offers from './texts/offers.md?raw'

const typeOf = (name: string) => companyTypes.find(type => type.name === name)?.type ?? 0

/** Sample offers of before were a name and a company, and new ones take their place. */
export const change: Step = ({ store }) => {
  store.records('offerInfo').remove({})
}

/** The house's own examples of campus recruitments, by companies old and new, and of offers. */
export const fill: Step = ({ now, store, jobs, campus: recruitments }) => {
  const dayFrom = (days: string) => days === '-' ? '' : formatDate(addDays(now(), Number(days)))
  const known = new Map(jobs.companies.find().map(company => [company.companyNickName, company.id]))

  /** One that is known already has only its name and its type here. */
  function company(head: string) {
    const { facts, mail, type } = companyIn(head)
    const id = known.get(facts.companyNickName)
    if (id)
      jobs.companies.update(id, { companyType: typeOf(facts.companyName) })
    return { id: id ?? jobs.companies.insert({ ...facts, companyType: typeOf(type), companyLogo: '' }).id, mail }
  }

  campus.trim().split(/^# /m).slice(1).forEach((part) => {
    const [head, ...entries] = part.split(/^\* /m)
    const { id: companyId, mail } = company(head)
    const address = mail ? `campus@${mail}.example` : jobs.records.first({ companyId })?.resumeEmail ?? ''
    for (const entry of entries) {
      const [line, ...rest] = entry.trim().split('\n')
      const [campusTitle, names, workCity, audience, start, end, way] = fields(line)
      const after = (mark: string) => rest.find(text => text.startsWith(mark))?.slice(2) ?? ''
      recruitments.records.insert({
        companyId,
        campusTitle,
        jobs: names,
        workCity,
        audience,
        gmtStart: dayFrom(start),
        gmtEnd: dayFrom(end),
        applyType: way === '邮件' ? 1 : 2,
        // Invented companies have no site of their own.
        applyWebsite: way === '邮件' ? address : '/employer.html',
        description: html(rest.filter(text => !/^[>+] /.test(text)).join('\n')),
        steps: after('> '),
        materials: after('+ '),
        ifSample: 1,
        views: 0,
      })
    }
  })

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
