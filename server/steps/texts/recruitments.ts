/*
 * Reads campus recruitments from a text and stores them. Each part begins with a company, which
 * `companyOf` finds or adds and which then gets its type, and each entry after it becomes one
 * record. The first wrong line throws when the records before it are already inserted, so undoing
 * them takes a transaction around the call.
 */
import type { Services } from '../../services'
import { addDays, formatDate } from '@domain/dates'
import { companyTypes } from '@domain/jobs/campus'
import { simpleHtml } from '@domain/outline'
import { isEmail } from '@domain/validators'
import { citiesIn, companyOf, fields, misread, parts, words } from './company'

/**
 * Adds campus recruitments of existing or new companies. The last field of each line is the web or mail address for
 * applications, or 网申 or 邮件 in samples. Dates of samples are numbers of days from today.
 */
export function addRecruitments(services: Services, text: string) {
  const { now, positions, campus } = services
  parts(text, '#').slice(1).forEach((part) => {
    const [head, ...entries] = parts(part, '*')
    // For an existing company, as in `# 江湾 | 民企`, the second field comes back as `companyName` and
    // is the type.
    const { id: companyId, companyName, mail, type = companyName } = companyOf(services, head)
    const kind = companyTypes.find(({ name }) => name === type)
    if (!kind)
      throw misread(type, `one of ${companyTypes.map(({ name }) => name).join(', ')}`, head.split('\n')[0])
    positions.companies.update(companyId, { companyType: kind.type })
    // An address that is one of these keys also sets `ifSample` to 1.
    const sampleAddresses: Record<string, string> = {
      邮件: mail ? `campus@${mail}.example` : positions.records.first({ companyId })?.resumeEmail ?? '',
      // Sample companies have no website.
      网申: '/employer.html',
    }
    for (const entry of entries) {
      const [line, ...rest] = entry.trim().split('\n')
      const [campusTitle, names, workCity, audience, start, end, address = ''] = fields(line)
      // The first line with the mark is used, without its two characters. Lines with either mark
      // are left out of `description`.
      const textAfter = (mark: string) => rest.find(text => text.startsWith(mark))?.slice(2) ?? ''
      function dateOf(text: string) {
        if (!/^(?:\d{4}-(?:0\d|1[0-2])-[0-3]\d|-?\d{0,3})$/.test(text))
          throw misread(text, 'a date like 2027-03-01, or - for none', line)
        // Ten characters are a full date and stay as they are. Otherwise `-5` is five days ago and
        // `0` is today.
        return ['', '-'].includes(text) ? '' : text.length === 10 ? text : formatDate(addDays(now(), Number(text)))
      }
      if (!(address in sampleAddresses || /^https?:\/\/\S+$/.test(address) || isEmail(address)))
        throw misread(address, 'the address that takes applications', line)
      campus.records.insert({
        companyId,
        campusTitle,
        jobs: words(names),
        workCity: citiesIn(line, workCity),
        audience,
        gmtStart: dateOf(start),
        gmtEnd: dateOf(end),
        applyType: /^(?:网申|https?:)/.test(address) ? 2 : 1,
        applyWebsite: sampleAddresses[address] ?? address,
        description: simpleHtml(rest.filter(text => !/^[>+] /.test(text)).join('\n')),
        steps: textAfter('> '),
        materials: textAfter('+ '),
        ifSample: address in sampleAddresses ? 1 : 0,
        views: 0,
      })
    }
  })
}
