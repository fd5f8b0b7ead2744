/*
 * Gives the encyclopedia's three kinds of subject one common interface: fetching an article,
 * searching by keyword and browsing level by level. The server names its fields differently for
 * each kind, so each method maps its reply to the shared shapes `SubjectPage`, `LevelEntry` or the
 * lookup's choices. Articles and levels are requested through `httpNoToken`, keyword searches
 * through `http`. Replies aren't cached here, and a failed request rejects the promise that the
 * caller holds.
 */
import type { JobBook, SubjectSection } from '@domain/calls/career'
import type { SubjectKind } from '@domain/records'
import type { Choice, Lookup } from './choices'
import { http, httpNoToken } from './service'

/** An article of the encyclopedia: about a major, an industry or a job. */
export interface SubjectPage {
  id: number
  name: string
  /** The categories that the article belongs to, the most general first. */
  parents: string[]
  /**
   * True for majors and jobs, but for an industry only at level 3.
   */
  isTestable: boolean
  sections: SubjectSection[]
  videos: { name: string, url: string }[]
  /** The names of reports that can be downloaded. */
  reports?: string[]
  books?: JobBook[]
  questions?: { id: number, question: string }[]
}

export interface LevelEntry extends Choice { icon?: string }

/**
 * The keys must match the server's `industryName` exactly. A name without an entry gives
 * `undefined`, and its `LevelEntry` then has no icon.
 */
const industryIcons: Record<string, string> = {
  互联网与软件: 'i-tabler-device-laptop',
  电子与通信: 'i-tabler-cpu',
  金融: 'i-tabler-building-bank',
  房地产与建筑: 'i-tabler-building',
  教育与科研: 'i-tabler-school',
  医疗健康: 'i-tabler-stethoscope',
  消费品: 'i-tabler-shirt',
  零售与贸易: 'i-tabler-building-store',
  汽车与机械制造: 'i-tabler-car',
  能源与环保: 'i-tabler-bolt',
  化工与材料: 'i-tabler-flask',
  交通与物流: 'i-tabler-truck',
  文化传媒: 'i-tabler-masks-theater',
  专业服务: 'i-tabler-scale',
  生活服务与旅游: 'i-tabler-backpack',
  农林牧渔: 'i-tabler-plant-2',
  政府与公益: 'i-tabler-building-community',
}

/** The requests of the encyclopedia, by kind: 1 majors, 2 industries, 3 jobs. */
export const subjectApi: Record<SubjectKind, {
  page: (id: string) => Promise<SubjectPage>
  lookup: Lookup
  /** Loads the entries below the last `opened` one, or the first level if there is none. */
  loadLevel: (opened: Choice[]) => Promise<LevelEntry[]>
  /** The number of levels. The article of an industry shows its second level itself. */
  levels: number
}> = {
  1: {
    async page(majorId) {
      const { majorInfo } = await httpNoToken.get('career/majorinfo/getMajorInfoById', { majorId })
      const { majorName: name, level1Name, level2Name, majorVideoList } = majorInfo
      // The address comes from `linkIntro` here, but from `linkUrl` for industries and `bookUrl`
      // for jobs, so the three mappings can't be swapped.
      const videos = majorVideoList.map(({ linkName: name, linkIntro: url }) => ({ name, url }))
      // The spread supplies `id` and `sections`. It comes first so that the fields built here win
      // over any of the same name. An empty level name is dropped from `parents`.
      return { ...majorInfo, name, videos, parents: [level1Name, level2Name].filter(Boolean), isTestable: true }
    },
    lookup: async keywords =>
      (await http.get('career/majorinfo/queryMajorListByKeyword', { keywords })).majorList.map(
        ({ id, majorName, level1Name, level2Name }) => ({
          id,
          value: majorName,
          note: `${level1Name}-${level2Name}`,
        }),
      ),
    // One request serves all levels: with nothing opened it asks for `parentId` 0, and after
    // entries 5 and 52 for `parentId` 52.
    loadLevel: async opened =>
      (
        await httpNoToken.get('career/majorinfo/queryMajorListByParentId', { parentId: opened.at(-1)?.id ?? 0 })
      ).majorList.map(({ id, majorName }) => ({ id, name: majorName })),
    levels: 3,
  },
  2: {
    async page(id) {
      const { careerIndustry, careerIndustryVideoList, careerIndustryReportList }
        = await httpNoToken.get('career/careerindustryinfo/queryIndustryIntroByIndustryId', { id })
      const { industryName: name, level, careerIndustryParentList } = careerIndustry
      // Keeps the server's order, on which the order promised by `parents` depends.
      const parents = careerIndustryParentList.map(({ industryName }) => industryName)
      const videos = careerIndustryVideoList.map(({ linkName: name, linkUrl: url }) => ({ name, url }))
      const reports = careerIndustryReportList.map(({ linkName }) => linkName)
      return { ...careerIndustry, name, videos, reports, parents, isTestable: level === 3 }
    },
    // The `Set` merges equal level names, so 金融 and 金融 give the note "金融", not "金融-金融".
    lookup: async keyword =>
      (await http.get('career/careerindustryinfo/queryIndustryByKeyword', { keyword })).careerIndustryList.map(
        ({ id, industryName, level1Name, level2Name }) => ({ id, value: industryName, note: [...new Set([level1Name, level2Name])].join('-') }),
      ),
    // Ignores `opened`, since `levels` is 1 and there is nothing further to open.
    loadLevel: async () =>
      (await httpNoToken.get('career/careerindustryinfo/queryIndustryMainList')).careerIndustryList.map(
        ({ id, industryName }) => ({ id, name: industryName, icon: industryIcons[industryName] }),
      ),
    levels: 1,
  },
  3: {
    async page(id) {
      const { jobWikiInfo, jobWikiVideoList, jobWikiBookList: books, jobWikiInterviewList: questions }
        = await httpNoToken.get('career/newjobthreewiki/queryJobWikiByJobId', { id })
      const { jobId, nameThree: name, nameOne, nameTwo, sections } = jobWikiInfo
      const parents = [nameOne, nameTwo].filter(Boolean)
      const videos = jobWikiVideoList.map(({ bookName: name, bookUrl: url }) => ({ name, url }))
      // Picks its fields one by one instead of spreading the reply, so a new field of
      // `SubjectPage` has to be added here as well.
      return { id: jobId, name, videos, parents, isTestable: true, sections, books, questions }
    },
    lookup: async keyword =>
      (await http.get('common/newjobthree/queryNewJobOneListByKeyword', { keyword })).list.map(
        ({ id, nameThree, nameOne, nameTwo }) => ({ id, value: nameThree, note: `${nameOne}-${nameTwo}` }),
      ),
    // Each level has its own request, chosen by the length of `opened`: 0 loads the first level, 1
    // the second, and 2 or more the third.
    async loadLevel(opened) {
      // The fallback 0 is never sent, because an empty `opened` returns before `id` is used.
      const id = opened.at(-1)?.id ?? 0
      if (!opened.length)
        return (await httpNoToken.get('common/newjobone/getNewJobOneList')).list.map(({ id, nameOne }) => ({ id, name: nameOne }))
      if (opened.length === 1)
        return (await httpNoToken.get('common/newjobtwo/getNewJobTwoListByOneId', { id })).list.map(({ id, nameTwo }) => ({ id, name: nameTwo }))
      return (await httpNoToken.get('common/newjobthree/getJobThreeListByTwoId', { id })).list.map(({ id, nameThree }) => ({ id, name: nameThree }))
    },
    levels: 3,
  },
}
