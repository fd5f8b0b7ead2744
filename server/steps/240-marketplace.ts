import type { OutlineEntry } from '@domain/outline'
import type { StoredTutor } from '@domain/records'
import type { Step } from '.'
import { parseOutline } from '@domain/outline'
import { offerFrom } from '@domain/tutors/offers'
import { evaluationsOf } from './texts/evaluations'
import texts from './texts/tutors.md?raw'

const line = ([entry]: OutlineEntry[]) => entry?.fields[0] ?? ''
const commas = (text: string) => text.split(',')
/** A line of the texts: category, name, price, extent and what else there is to it. */
function offer([category, serviceName, price, extent, options = '']: string[], serviceDescribe: string, preparation: string) {
  const certificates = commas(options)
  return offerFrom({
    category,
    serviceName,
    prices: price.split(',').map(Number),
    extent,
    ifExpedited: certificates.includes('加急'),
    engCert: certificates.find(option => ['六级', '雅思', '托福'].includes(option)),
    certNameShow: certificates.find(option => option.startsWith('证:'))?.slice(2),
    serviceDescribe,
    preparation,
  })
}

/** Sample tutors with what they sell and what their buyers said. Three of them are known from the home tab. */
export const fill: Step = (services) => {
  const { evaluations, tutorMarket, profiles, tutors, users } = services

  /** Some have written or answered before. */
  function accountOf(name: string, headImg: string, introduction: string) {
    // A real member may bear the same name.
    const known = profiles.records.find({ name }).find(({ userId }) => !users.get(userId)?.tel)
    if (known) {
      profiles.records.update(known.id, {
        headImg: known.headImg || headImg,
        introduction: known.introduction || introduction,
      })
      return known.userId
    }
    const { id: userId } = users.create({ nickName: name, headImg })
    profiles.records.insert({ userId, name, introduction, headImg, ifLogOff: 0 })
    return userId
  }

  const said = parseOutline(texts, '# !', '<').map(({ below }) => below('!'))
  parseOutline(texts, '# *', '= > - + ? ! <').forEach(({ fields, below }, index) => {
    const [
      name,
      tutorName,,
      job,
      company,
      position,
      workYear,
      industry,
      education,
      cities,
      languages,
      mark,
      portrait,
    ] = fields
    const [{ fields: [slogan], text: introduction }] = below('>')
    const photo = `sample/person${portrait}.svg`
    const known = tutors.records.first({ tutorNameEn: name })
    const facts: Partial<StoredTutor> = {
      userId: known?.userId ?? accountOf(name, photo, job),
      status: 1,
      tutorNameEn: name,
      tutorName,
      photo,
      job: `${job}（示例）`,
      fileName: commas(below('=')[0].fields[0]),
      slogan,
      introduction,
      company,
      position,
      workYear: Number(workYear),
      industry,
      education,
      cities: commas(cities),
      languages: commas(languages),
      experiences: below('-').map(({ fields: [years, company, position, done] }) => ({ years: Number(years), company, position, done })),
      ifCertification: mark.includes('金选') ? 1 : 0,
      ifFirstOrderDiscount: mark === '首单特价' ? 1 : 0,
      ifAbroad: mark.includes('海外') ? 1 : 0,
    }
    const { id: tutorId } = known ? tutors.records.update(known.id, facts) : tutors.add(facts)
    tutorMarket.offers.insertAll(below('*').map(({ fields, below }) => ({ ...offer(fields, line(below('+')), line(below('?'))), tutorId })))

    const buyers = said[index].map(entry => ({ ...entry, fields: entry.fields.toSpliced(2, 1) }))
    evaluations.addSamples(evaluationsOf(services, `tutor-${tutorId}`, buyers).map((evaluation, which) => ({
      ...evaluation,
      goodsName: said[index][which].fields[2],
      reply: said[index][which].below('<')[0]?.fields[0] ?? '',
    })))
  })
}
