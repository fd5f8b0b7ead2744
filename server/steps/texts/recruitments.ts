import type { Services } from '../../services'
import { addDays, formatDate } from '@domain/dates'
import { companyTypes } from '@domain/jobs/campus'
import { simpleHtml } from '@domain/outline'
import { isEmail } from '@domain/validators'
import { citiesIn, companyOf, fields, misread, parts, words } from './company'

/**
 * Puts campus recruitments in, by companies old and new. Real ones end in the web or mail address that takes
 * applications. Samples have none, and count their days from today.
 */
export function addRecruitments(services: Services, text: string) {
  const { now, jobs, campus } = services
  parts(text, '#').slice(1).forEach((part) => {
    const [head, ...entries] = parts(part, '*')
    const { id: companyId, companyName, mail, type = companyName } = companyOf(services, head)
    const kind = companyTypes.find(({ name }) => name === type)
    if (!kind)
      throw misread(type, `one of ${companyTypes.map(({ name }) => name).join(', ')}`, head.split('\n')[0])
    jobs.companies.update(companyId, { companyType: kind.type })
    const samples: Record<string, string> = {
      邮件: mail ? `campus@${mail}.example` : jobs.records.first({ companyId })?.resumeEmail ?? '',
      // Invented companies have no site of their own.
      网申: '/employer.html',
    }
    for (const entry of entries) {
      const [line, ...rest] = entry.trim().split('\n')
      const [campusTitle, names, workCity, audience, start, end, way = ''] = fields(line)
      const after = (mark: string) => rest.find(text => text.startsWith(mark))?.slice(2) ?? ''
      function day(text: string) {
        if (!/^(?:\d{4}-(?:0\d|1[0-2])-[0-3]\d|-?\d{0,3})$/.test(text))
          throw misread(text, 'a date like 2027-03-01, or - for none', line)
        return ['', '-'].includes(text) ? '' : text.length === 10 ? text : formatDate(addDays(now(), Number(text)))
      }
      if (!(way in samples || /^https?:\/\/\S+$/.test(way) || isEmail(way)))
        throw misread(way, 'the address that takes applications', line)
      campus.records.insert({
        companyId,
        campusTitle,
        jobs: words(names),
        workCity: citiesIn(line, workCity),
        audience,
        gmtStart: day(start),
        gmtEnd: day(end),
        applyType: /^(?:网申|https?:)/.test(way) ? 2 : 1,
        applyWebsite: samples[way] ?? way,
        description: simpleHtml(rest.filter(text => !/^[>+] /.test(text)).join('\n')),
        steps: after('> '),
        materials: after('+ '),
        ifSample: way in samples ? 1 : 0,
        views: 0,
      })
    }
  })
}
