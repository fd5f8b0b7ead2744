import type { IndustryGroup } from '@domain/tables/industries'
import type { JobCategory } from '@domain/tables/jobs'
import type { Choice } from './choices'
import { API_COMMON_GETINDUSTRYJSONINFO } from './config'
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

/** An entry of a tree, with its English name where it has one. */
export interface TreeEntry extends Choice { nameEn?: string }

export interface Branch {
  name: string
  /** How many entries there are, where that is worth telling. */
  num?: number
  /** One group without a name where the tree has two levels only. */
  groups: { name?: string, entries: TreeEntry[] }[]
}

/** What a `TreePicker` shows: `<TreePicker v-bind="trees.Job" />`. */
export const trees = {
  Industry: {
    placeholder: '搜索目标行业',
    async load(): Promise<Branch[]> {
      const { industryList } = await httpNoToken.get<{ industryList: IndustryGroup[] }>(API_COMMON_GETINDUSTRYJSONINFO)
      return industryList.map(({ label, children }) => ({ name: label, groups: [{ entries: children.map(({ value, label }) => ({ id: value, name: label })) }] }))
    },
    async lookup(keyword: string): Promise<Suggestion[]> {
      const { list } = await httpNoToken.get<{ list: { id: number, name: string, value: string }[] }>('common/industrytwo/queryIndustryListByKeyword', { keyword })
      return list.map(({ id, name, value }) => ({ id, value: name, note: value }))
    },
  },
  Job: {
    placeholder: '搜索目标岗位',
    async load(): Promise<Branch[]> {
      const { list } = await httpNoToken.get<{ list: JobCategory[] }>('common/newjobone/getJobCategoryAll')
      return list.map(({ nameOne, jobTwoList }) => ({
        name: nameOne,
        groups: jobTwoList.map(({ nameTwo, newJobThreeList }) => ({
          name: nameTwo,
          entries: newJobThreeList.map(({ id, nameThree, nameThreeEn }) => ({ id, name: nameThree, nameEn: nameThreeEn })),
        })),
      }))
    },
    async lookup(keyword: string): Promise<Suggestion[]> {
      const { list } = await httpNoToken.get<{ list: { id: number, nameOne: string, nameTwo: string, nameThree: string }[] }>('common/newjobthree/queryNewJobOneListByKeyword', { keyword })
      return list.map(({ id, nameOne, nameTwo, nameThree }) => ({ id, value: nameThree, note: `${nameOne}-${nameTwo}` }))
    },
  },
}
