import type { Services } from '../../services'
import { existsSync } from 'node:fs'
import { join } from 'node:path'
import { companySizes, financingStages } from '@domain/jobs/positions'
import { cityTable } from '@domain/tables/cities'
import { mainIndustry } from '@domain/tables/industries'
import { isEmail } from '@domain/validators'

/** Splits a text at lines that begin with "#" or "*". Lines that begin with "##" or "**" are headings within a part. */
export const parts = (text: string, mark: '#' | '*') =>
  text.trim().split(new RegExp(`^[${mark}](?![${mark}]) *`, 'm'))

/** Splits a line at "|", or at the wider bar of Chinese keyboards. */
export const fields = (line: string) => line.split(/[|｜]/).map(field => field.trim())

/** Replaces Chinese commas, as the app splits the stored text at ",". */
export const words = (text = '') => text.replace(/[，、]/g, ',')

/** The error for an invalid value. It stops the import and tells the operator which line to correct. */
export const misread = (word: string, wanted: string, line: string) =>
  new Error(`"${word}" must be ${wanted}, in this line: ${line}`)

/** Returns the index of a word in `names`, and 0 for 不限. `line` is for the error message. */
export function codeIn(line: string, names: string[], word = '') {
  const code = ['', '不限'].includes(word) ? 0 : names.indexOf(word)
  if (code < 0)
    throw misread(word, `one of ${names.filter(Boolean).join(', ')}`, line)
  return code
}

const cities = new Set(cityTable.map(({ cityName }) => cityName))
/** Throws if users couldn't find the city by this name. */
export function cityIn(line: string, city: string) {
  if (!cities.has(city))
    throw misread(city, 'one city as users choose it, like 成都', line)
  return city
}

/** Checks several cities like `cityIn`, and also accepts 全国. */
export const citiesIn = (line: string, text: string) =>
  words(text).split(',').map(city => city === '全国' ? city : cityIn(line, city)).join()

/** Reads an address such as `HR <jobs@firm.cn>`. For samples, it is made from a single word and doesn't exist. */
export function mailOf(box: string, mail: string) {
  const [address] = /[^\s<>]*[@＠][^<>]*/.exec(mail) ?? []
  if (address && !isEmail(address))
    throw misread(address, 'one mail address', mail)
  return address ?? `${box}@${mail}.example`
}

/** Reads a line such as "! own/logo.png, own/office.jpg": the logo, then photos, all in `public/images`. */
function picturesIn(line = '') {
  const paths = words(line.slice(1)).split(',').map(path => path.trim()).filter(Boolean)
  const missing = paths.find(path => !existsSync(join('public/images', path)))
  if (missing)
    throw misread(missing, 'a picture in public/images', line)
  const [companyLogo, ...photos] = paths
  const photoEntities = photos.map(photoUrl => ({ photoUrl }))
  return { ...companyLogo && { companyLogo }, ...photos.length && { photoEntities } }
}

/** Reads a company: a line with its data, then its introduction and a line with pictures. */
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

/**
 * Finds or adds the company at the beginning of a text. For an existing one, the line only needs the short name and one
 * more field for the caller, which is returned as `companyName`.
 */
export function companyOf({ positions: { companies } }: Services, head: string) {
  const { facts, mail, type } = companyIn(head)
  const { companyNickName, companyName } = facts
  const isComplete = facts.industryName !== undefined
  // Another company may have the same short name, such as a sample.
  const existing = companies.first({ companyNickName, ...isComplete && { companyName } }, { latestFirst: true })
  if (!existing && !isComplete)
    throw misread(companyNickName, 'a company from above, or have its whole line', head.split('\n')[0])
  const { id } = !existing
    ? companies.insert({ companyLogo: '', ...facts })
    : isComplete ? companies.update(existing.id, facts) : existing
  return { id, companyName, mail, type }
}
