import type { Choice, Lookup, Suggestion } from './choices'
import { httpNoToken } from './service'
import { library } from './subjects'

const keyword = (text: string) => ({ keyword: text })

/** What a `SuggestField` can look up while the user types. */
export const lookups = {
  /** Those meant by a short form stand above all whose names hold it. */
  schools: async (text) => {
    const { schoolInfoEntityList: found } = await httpNoToken.get('common/schoolinfo/getSchoolListByKeyword/:text', { text })
    const holds = ({ value }: Suggestion) => value.includes(text.trim())
    return [...found.filter(one => !holds(one)), ...found.filter(holds)]
  },
  schoolsInEnglish: async text => (await httpNoToken.get('common/schoolinfo/getEnSchoolListByKeyword/:text', { text })).schoolInfoEntityList,
  majors: async text => (await httpNoToken.get('common/professionalinfo/getProfessionalListByKeyword/:text', { text })).list,
  /** Majors that have a test, also by what people call them. */
  majorsToTest: library[1].lookup,
  cities: async text => (await httpNoToken.get('common/city/getCityChByCityName/:text', { text })).city,
  citiesInEnglish: async text => (await httpNoToken.get('common/city/getCityEnByCityName/:text', { text })).city,
  jobs: async text => (await httpNoToken.get('common/jobthree/getJobThreeChByKeyword', keyword(text))).list,
  jobsInEnglish: async text => (await httpNoToken.get('common/jobthree/getJobThreeEnByKeyword', keyword(text))).list,
  industries: async text => (await httpNoToken.get('common/industrytwo/queryIndustryListByKeywordV2', keyword(text))).list,
  topics: async text => (await httpNoToken.get('article/subjectinfo/querySubjectListByKeyword', keyword(text))).list.map(({ name }) => ({ value: name })),
  companies: async companyName => (await httpNoToken.get('companyandposts/companyinfo/getCompanyListByLikeName', { companyName })).companyInfoList,
} satisfies Record<string, Lookup>

/** Schools that many look for, to begin with. */
export async function hotSchools(): Promise<Choice[]> {
  const { schoolInfoEntityList } = await httpNoToken.get('common/schoolinfo/getHotSchoolList')
  return schoolInfoEntityList.map(({ id, schoolName }) => ({ id, name: schoolName }))
}

/** What many choose, for those who have chosen nothing yet. */
export const popular: Partial<Record<keyof typeof lookups, () => Promise<string[]>>> = {
  schools: async () => (await hotSchools()).map(({ name }) => name),
  jobs: async () => (await httpNoToken.get('common/newjobthree/getJobListByHot')).list.map(({ nameThree }) => nameThree),
  cities: async () => (await import('@domain/tables/cities')).hotCities,
}
