/*
 * Fills the tutor market from one Markdown text. For each tutor, `fill` finds or creates an
 * account, updates or adds the tutor record, and then uses its id for the offers and evaluations.
 * Offers are read from their lines by `offer`.
 */
import type { OutlineEntry } from '@domain/outline'
import type { StoredTutor } from '@domain/records'
import type { Step } from '.'
import { parseOutline } from '@domain/outline'
import { offerFrom } from '@domain/tutors/offers'
import { evaluationsOf } from './texts/evaluations'
import texts from './texts/tutors.md?raw'

const firstField = ([entry]: OutlineEntry[]) => entry?.fields[0] ?? ''
const commas = (text: string) => text.split(',')
/** Reads an offer from its line: category, name, prices, extent, and options such as 加急 or 雅思. */
function offer([category, serviceName, price, extent, options = '']: string[], serviceDescribe: string, preparation: string) {
  // Options may come in any order: "加急,雅思,证:教师证" sets `ifExpedited`, the English certificate 雅思
  // and the shown certificate 教师证. Without options the list is [''], which matches none of them.
  const optionList = commas(options)
  return offerFrom({
    category,
    serviceName,
    prices: price.split(',').map(Number),
    extent,
    ifExpedited: optionList.includes('加急'),
    engCert: optionList.find(option => ['六级', '雅思', '托福'].includes(option)),
    certNameShow: optionList.find(option => option.startsWith('证:'))?.slice(2),
    serviceDescribe,
    preparation,
  })
}

/** Adds sample tutors with their offers and evaluations. Three of them exist already, for the home tab. */
export const fill: Step = (services) => {
  const { evaluations, tutorMarket, profiles, tutors, users } = services

  /** Some tutors have a sample account already, as authors in the community. */
  function accountOf(name: string, headImg: string, introduction: string) {
    // A real user may have the same name, but also has a phone number.
    const profile = profiles.records.find({ name }).find(({ userId }) => !users.get(userId)?.tel)
    if (profile) {
      // Fills in only what is empty, so an author keeps the photo and introduction from the
      // community.
      profiles.records.update(profile.id, {
        headImg: profile.headImg || headImg,
        introduction: profile.introduction || introduction,
      })
      return profile.userId
    }
    const { id: userId } = users.create({ nickName: name, headImg })
    profiles.records.insert({ userId, name, introduction, headImg, ifLogOff: 0 })
    return userId
  }

  // A separate pass that keeps each reply ("<") below its evaluation ("!"). It is matched with the
  // pass below by index, so both must list the tutors in the same order.
  const evaluationsByTutor = parseOutline(texts, '# !', '<').map(({ below }) => below('!'))
  parseOutline(texts, '# *', '= > - + ? ! <').forEach(({ fields, below }, index) => {
    // The fields are read by position; the double comma skips the third one.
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
    const existing = tutors.records.first({ tutorNameEn: name })
    // `accountOf` may create an account, so it is called only if the tutor has none. A mark such
    // as 海外金选 sets both `ifAbroad` and `ifCertification`, whereas 首单特价 must be the whole mark.
    const facts: Partial<StoredTutor> = {
      userId: existing?.userId ?? accountOf(name, photo, job),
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
    const { id: tutorId } = existing ? tutors.records.update(existing.id, facts) : tutors.add(facts)
    // Inside the callback, `fields` and `below` belong to the offer, not to the tutor. Its "+"
    // line is the description and its "?" line the preparation; a missing line gives an empty
    // string.
    tutorMarket.offers.insertAll(below('*').map(({ fields, below }) => ({ ...offer(fields, firstField(below('+')), firstField(below('?'))), tutorId })))

    // The third field names the purchased offer and is removed before `evaluationsOf` reads the
    // others. `toSpliced` returns a copy, so the name is still in `evaluationsByTutor` and can be
    // put back below. That relies on getting one evaluation per entry, in the same order.
    const buyers = evaluationsByTutor[index].map(entry => ({ ...entry, fields: entry.fields.toSpliced(2, 1) }))
    evaluations.addSamples(evaluationsOf(services, `tutor-${tutorId}`, buyers).map((evaluation, place) => ({
      ...evaluation,
      goodsName: evaluationsByTutor[index][place].fields[2],
      reply: evaluationsByTutor[index][place].below('<')[0]?.fields[0] ?? '',
    })))
  })
}
