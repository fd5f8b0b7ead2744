/*
 * Turns typed text into suggestions by asking the server, one function per kind of entry.
 * Responses wrap their lists under different field names, so each function unwraps its own.
 * Nothing is cached or caught here, so a failed request rejects to the caller. The keys of
 * `lookups` also limit those of `popular`, where a key may be absent.
 */
import type { Choice, Lookup, Suggestion } from './choices'
import { httpNoToken } from './service'
import { subjectApi } from './subjects'

const keyword = (text: string) => ({ keyword: text })

/** The tables that a `SuggestField` can search while the user types. */
export const lookups = {
  /** Schools whose abbreviation matches come first, followed by schools whose name contains the text. */
  schools: async (text) => {
    // The text is sent as typed; only the comparison below trims it.
    const { schoolInfoEntityList: found } = await httpNoToken.get('common/schoolinfo/getSchoolListByKeyword/:text', { text })
    const contains = ({ value }: Suggestion) => value.includes(text.trim())
    // Both filters keep the server's order. For "北大", 北京大学 doesn't contain the text and moves
    // ahead of 东北大学, which does. With blank text every name matches, so the order stays unchanged.
    return [...found.filter(school => !contains(school)), ...found.filter(contains)]
  },
  schoolsInEnglish: async text => (await httpNoToken.get('common/schoolinfo/getEnSchoolListByKeyword/:text', { text })).schoolInfoEntityList,
  majors: async text => (await httpNoToken.get('common/professionalinfo/getProfessionalListByKeyword/:text', { text })).list,
  /** Majors that have a test. Also finds them by colloquial names. */
  majorsToTest: subjectApi[1].lookup,
  cities: async text => (await httpNoToken.get('common/city/getCityChByCityName/:text', { text })).city,
  citiesInEnglish: async text => (await httpNoToken.get('common/city/getCityEnByCityName/:text', { text })).city,
  jobs: async text => (await httpNoToken.get('common/jobthree/getJobThreeChByKeyword', keyword(text))).list,
  jobsInEnglish: async text => (await httpNoToken.get('common/jobthree/getJobThreeEnByKeyword', keyword(text))).list,
  industries: async text => (await httpNoToken.get('common/industrytwo/queryIndustryListByKeywordV2', keyword(text))).list,
  // This response has `name` where a suggestion needs `value`.
  topics: async text => (await httpNoToken.get('article/subjectinfo/querySubjectListByKeyword', keyword(text))).list.map(({ name }) => ({ value: name })),
  // The parameter's name is also the name of the query field, so renaming it changes the request.
  companies: async companyName => (await httpNoToken.get('companyandposts/companyinfo/getCompanyListByLikeName', { companyName })).companyInfoList,
} satisfies Record<string, Lookup>

export async function hotSchools(): Promise<Choice[]> {
  const { schoolInfoEntityList } = await httpNoToken.get('common/schoolinfo/getHotSchoolList')
  return schoolInfoEntityList.map(({ id, schoolName }) => ({ id, name: schoolName }))
}

/** Popular entries, shown before the user has typed anything. */
export const popular: Partial<Record<keyof typeof lookups, () => Promise<string[]>>> = {
  // Drops the ids, because popular entries are plain strings.
  schools: async () => (await hotSchools()).map(({ name }) => name),
  jobs: async () => (await httpNoToken.get('common/newjobthree/getJobListByHot')).list.map(({ nameThree }) => nameThree),
  // The import runs on the first call, so the table isn't loaded before it is needed.
  cities: async () => (await import('@domain/tables/cities')).hotCities,
}
