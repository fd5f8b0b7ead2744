import type { Choice } from './choices'
import { httpNoToken } from './service'

export interface Suggestion {
  id?: number | string
  value: string
  /** A second line under it. */
  note?: string
}

export type Lookup = (text: string) => Promise<Suggestion[]>

/** The text travels as the last piece of the path, or as a field of the query. */
function asks(path: string, list: string, field?: string): Lookup {
  return async (text) => {
    const reply = await (field
      ? httpNoToken.get<Record<string, Suggestion[]>>(path, { [field]: text })
      : httpNoToken.get<Record<string, Suggestion[]>>(`${path}/${encodeURIComponent(text)}`))
    return reply[list] ?? []
  }
}

/** What a `SuggestField` can look up while the user types. */
export const lookups = {
  schools: asks('common/schoolinfo/getSchoolListByKeyword', 'schoolInfoEntityList'),
  schoolsInEnglish: asks('common/schoolinfo/getEnSchoolListByKeyword', 'schoolInfoEntityList'),
  majors: asks('common/professionalinfo/getProfessionalListByKeyword', 'list'),
  cities: asks('common/city/getCityChByCityName', 'city'),
  citiesInEnglish: asks('common/city/getCityEnByCityName', 'city'),
  jobs: asks('common/jobthree/getJobThreeChByKeyword', 'list', 'keyword'),
  jobsInEnglish: asks('common/jobthree/getJobThreeEnByKeyword', 'list', 'keyword'),
  industries: asks('common/industrytwo/queryIndustryListByKeywordV2', 'list', 'keyword'),
}

/** Schools that many look for, to begin with. */
export async function hotSchools(): Promise<Choice[]> {
  const { schoolInfoEntityList = [] } = await httpNoToken.get('common/schoolinfo/getHotSchoolList')
  return schoolInfoEntityList.map(({ id, schoolName }: { id: number, schoolName: string }) => ({ id, name: schoolName }))
}
