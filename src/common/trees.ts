import type { Choice, Suggestion } from './choices'
import { httpNoToken } from './service'

export interface TreeEntry extends Choice { nameEn?: string }

/** The result of pages on which the user chooses a job. A job that the user has typed has no id. */
export interface PickedJob { id: number | '', name: string }

export interface Branch {
  name: string
  /** The number of entries in this branch. Only set if the picker should show it. */
  num?: number
  /** A tree with only two levels has a single group without a name. */
  groups: { name?: string, entries: TreeEntry[] }[]
}

/** Data for `TreePicker`: `<TreePicker v-bind="trees.Job" />`. */
export const trees = {
  Industry: {
    placeholder: '搜索目标行业',
    async load(): Promise<Branch[]> {
      const { industryList } = await httpNoToken.get('common/industryone/getIndustryJsonInfo')
      return industryList.map(({ label, children }) => ({
        name: label,
        groups: [{
          entries: children.map(({ value, label, labelEn }) => ({ id: value, name: label, nameEn: labelEn })),
        }],
      }))
    },
    async lookup(keyword: string): Promise<Suggestion[]> {
      const { list } = await httpNoToken.get('common/industrytwo/queryIndustryListByKeyword', { keyword })
      return list.map(({ id, name, value }) => ({ id, value: name, note: value }))
    },
  },
  Job: {
    placeholder: '搜索目标岗位',
    async load(): Promise<Branch[]> {
      const { list } = await httpNoToken.get('common/newjobone/getJobCategoryAll')
      return list.map(({ nameOne, jobTwoList }) => ({
        name: nameOne,
        groups: jobTwoList.map(({ nameTwo, newJobThreeList }) => ({
          name: nameTwo,
          entries: newJobThreeList.map(({ id, nameThree, nameThreeEn }) => ({
            id,
            name: nameThree,
            nameEn: nameThreeEn,
          })),
        })),
      }))
    },
    async lookup(keyword: string): Promise<Suggestion[]> {
      const { list } = await httpNoToken.get('common/newjobthree/queryNewJobOneListByKeyword', { keyword })
      return list.map(({ id, nameOne, nameTwo, nameThree }) => ({ id, value: nameThree, note: `${nameOne}-${nameTwo}` }))
    },
  },
}
