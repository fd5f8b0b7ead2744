import type { Services } from '../../services'
import { existsSync } from 'node:fs'
import { join } from 'node:path'
import { companySizes, financingStages } from '@domain/jobs/positions'
import { cityTable } from '@domain/tables/cities'
import { mainIndustry } from '@domain/tables/industries'
import { isEmail } from '@domain/validators'

/** What follows each mark at the beginning of a line, and first what stands before. A double mark is a heading. */
export const parts = (text: string, mark: '#' | '*') =>
  text.trim().split(new RegExp(`^[${mark}](?![${mark}]) *`, 'm'))

/** The parts of a line between " | ". Chinese keyboards type another bar. */
export const fields = (line: string) => line.split(/[|｜]/).map(field => field.trim())

/** Words that lists and searches take apart at commas, whichever were typed. */
export const words = (text = '') => text.replace(/[，、]/g, ',')

/** What would be misread isn't taken over: whoever wrote it mends the line. */
export const misread = (word: string, wanted: string, line: string) =>
  new Error(`"${word}" must be ${wanted}, in this line: ${line}`)

/** The code of a word in a line. */
export function codeIn(line: string, names: string[], word = '') {
  const code = ['', '不限'].includes(word) ? 0 : names.indexOf(word)
  if (code < 0)
    throw misread(word, `one of ${names.filter(Boolean).join(', ')}`, line)
  return code
}

const cities = new Set(cityTable.map(({ cityName }) => cityName))
/** A city by the name by which users look for it. */
export function cityIn(line: string, city: string) {
  if (!cities.has(city))
    throw misread(city, 'one city as users choose it, like 成都', line)
  return city
}

/** Several of them, or the whole country. */
export const citiesIn = (line: string, text: string) =>
  words(text).split(',').map(city => city === '全国' ? city : cityIn(line, city)).join()

/** An employer's own mail address, as in `HR <jobs@firm.cn>`. One word stands for an address that leads nowhere. */
export function mailOf(box: string, mail: string) {
  const [address] = /[^\s<>]*[@＠][^<>]*/.exec(mail) ?? []
  if (address && !isEmail(address))
    throw misread(address, 'one mail address', mail)
  return address ?? `${box}@${mail}.example`
}

/** The logo and then photos, as a line with "!" names them below `public/images`. */
function picturesIn(line = '') {
  const paths = words(line.slice(1)).split(',').map(path => path.trim()).filter(Boolean)
  const missing = paths.find(path => !existsSync(join('public/images', path)))
  if (missing)
    throw misread(missing, 'a picture in public/images', line)
  const [companyLogo, ...photos] = paths
  const photoEntities = photos.map(photoUrl => ({ photoUrl }))
  return { ...companyLogo && { companyLogo }, ...photos.length && { photoEntities } }
}

/** A company as sample texts begin with it: a line of facts, then what it says of itself, and its pictures. */
export function companyIn(head: string) {
  const [line, ...rest] = head.trim().split('\n')
  const isPictures = (text: string) => /^[!！]/.test(text)
  const [companyNickName, companyName, industryName, city, size, stage, mail, type] = fields(line)
  if (industryName && !mainIndustry(industryName))
    throw misread(industryName, 'an industry of domain/tables/industries.tsv', line)
  const facts = {
    companyName,
    companyNickName,
    industryName,
    city,
    companySize: codeIn(line, companySizes, size),
    financingStage: codeIn(line, financingStages, stage),
    companyIntroduction: rest.filter(text => !isPictures(text)).join('\n'),
    ...picturesIn(rest.find(isPictures)),
  }
  return { facts, mail, type }
}

/** The company that a text begins with. A known one needs only its short name, and `companyName` is what follows. */
export function companyOf({ jobs: { companies } }: Services, head: string) {
  const { facts, mail, type } = companyIn(head)
  const { companyNickName, companyName } = facts
  const isWhole = facts.industryName !== undefined
  // Somebody else may have the same short name, such as a sample.
  const known = companies.first({ companyNickName, ...isWhole && { companyName } }, { latestFirst: true })
  if (!known && !isWhole)
    throw misread(companyNickName, 'a company from above, or have its whole line', head.split('\n')[0])
  const { id } = !known
    ? companies.insert({ companyLogo: '', ...facts })
    : isWhole ? companies.update(known.id, facts) : known
  return { id, companyName, mail, type }
}
