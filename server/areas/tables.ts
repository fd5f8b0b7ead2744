/*
 * Answers the pickers for schools, majors, cities, industries and jobs from tables in the code,
 * for guests too. The one part that comes from stored data is the partner schools, which
 * schoolStudents adds to the school search. Simple name searches go through suggestions, while
 * majors, industries and Chinese job names use searches of their own. The handlers mostly rename
 * fields, because the pickers expect different names for the same data.
 */
import type { Area } from '../api'
import { badgeOf } from '@domain/resumes/paper/university'
import { cityEntries, cityTable } from '@domain/tables/cities'
import { industries, industryTree } from '@domain/tables/industries'
import { jobCategories, jobs } from '@domain/tables/jobs'
import { provinceOf, regions } from '@domain/tables/regions'
import { findSchools, schools } from '@domain/tables/schools'
import { cityOfIp } from '../http/ipLocation'
import { isTestable } from '../services/career/library'
import { searchSubjects } from '../services/career/search'
import { searchJobs } from '../services/professions/searchJobs'
import { lazy } from '../utils/lazy'

/**
 * Set.add returns the set, which is truthy, so a new name is recorded and kept in one step. The
 * first entry with a name wins.
 */
const uniqueByName = <Entry extends { value: string }>(entries: Entry[]) => {
  const names = new Set<string>()
  return entries.filter(({ value }) => !names.has(value) && names.add(value))
}

/** Rows whose name contains the text, ignoring case, each name once. Those that begin with it come first. */
function suggestions<Row extends object>(rows: readonly Row[], name: keyof Row, text: string) {
  // An empty search text is falsy in the filter below and finds nothing. Ids are given before
  // filtering, so they remain the row's position in the whole table, counted from 1.
  const searchText = text.trim().toLowerCase()
  const matches = rows
    .map((row, index) => ({ id: index + 1, value: String(row[name]) }))
    .filter(({ value }) => searchText && value.toLowerCase().includes(searchText))
  // These rows are in matches as well, and uniqueByName drops the second copy. The limit of 50
  // comes after that, so duplicates don't use up places.
  const first = matches.filter(({ value }) => value.toLowerCase().startsWith(searchText))
  return uniqueByName([...first, ...matches]).slice(0, 50)
}

const findMajors = (text: string) => searchSubjects(1, text)
/**
 * Industries that fail isTestable are left out of both industry searches.
 */
const findIndustries = (text: string) => searchSubjects(2, text).filter(isTestable)
const findSchoolNames = (text: string) =>
  findSchools(text).slice(0, 50).map(({ id, name }) => ({ id, value: name }))

/**
 * The names have to be spelled as in the schools table, or the school is silently missing. The
 * answer follows the order of that table, not of this list.
 */
const hotSchools = ['清华大学', '北京大学', '浙江大学', '上海交通大学', '复旦大学', '南京大学', '武汉大学', '华中科技大学', '中山大学', '四川大学', '西安交通大学', '哈尔滨工业大学']

/**
 * Looks through the groups of all categories, and gives an empty list for an unknown id. The
 * comparison is strict, so the id has to be a number.
 */
const jobsOfGroup = (id: number) =>
  jobCategories.flatMap(category => category.jobTwoList).find(group => group.id === id)?.newJobThreeList ?? []

/** The provinces with their cities. */
const provinces = lazy(() =>
  regions
    .filter(({ region }) => region !== '海外')
    .flatMap(region => region.provinces)
    .map((label, index) => ({
      id: index + 1,
      label,
      children: cityEntries
        .filter(({ id }) => provinceOf(cityTable[id - 1]) === label)
        .map(({ id, name }) => ({ value: id, label: name })),
    })))

/** The tables for all pickers. They require no sign-in. */
export const tables: Area = ({ guest: { get } }, { schoolStudents }) => {
  // Schools
  get('common/schoolinfo/getSchoolListByKeyword/:text', ({ params: { text } }) => ({
    schoolInfoEntityList: [
      ...schoolStudents.schools(text).filter(({ value }) => !schools.some(({ name }) => name === value)),
      ...findSchoolNames(text),
    ],
  }))
  // Only schools of the table appear here. The call above puts partner schools first, without
  // those whose name is already in the table.
  get('common/schoolinfo/getSchoolListAndSchoolBadgeByKeyword/:text', ({ params: { text } }) => ({ schoolInfoEntityList: findSchoolNames(text) }))
  get('common/schoolinfo/getEnSchoolListByKeyword/:text', ({ params: { text } }) => ({ schoolInfoEntityList: suggestions(schools, 'nameEn', text) }))
  get('common/schoolinfo/getHotSchoolList', () => ({
    schoolInfoEntityList: schools
      .filter(({ name }) => hotSchools.includes(name))
      .map(({ id, name }) => ({ id, schoolName: name })),
  }))
  // We have no badges of schools, so a picture of their name is used.
  get('common/schoolbadge/selectSchoolBadgeBySchoolName', ({ query }) => ({
    list: schools
      .filter(({ name }) => name === query.schoolName)
      .map(school => ({ id: school.id, schoolBadgeUrl: badgeOf(school) })),
  }))

  // Majors and cities
  get('common/professionalinfo/getProfessionalListByKeyword/:text', ({ params: { text } }) => ({
    list: uniqueByName(findMajors(text).map(({ id, name: value }) => ({ id, value }))),
  }))
  // A final 市 is dropped if something precedes it: '北京市' is searched as '北京', but '市' alone stays
  // as it is.
  get('common/city/getCityChByCityName/:text', ({ params: { text } }) => ({ city: suggestions(cityTable, 'cityName', text.replace(/(?<=..)市$/, '')) }))
  // The text is compared with the pinyin, and that is also the value shown.
  get('common/city/getCityEnByCityName/:text', ({ params: { text } }) => ({ city: suggestions(cityTable, 'pinyin', text) }))

  get('common/activeCity', ({ ipAddress }) => ({ activeCity: cityOfIp(ipAddress) }))
  // The ids number the provinces from 1 after 海外 has been taken out, so they aren't ids of another
  // table. Each city keeps its own id as the value.
  get('common/province/getCityJsonInfo', () => ({ cityList: provinces() }))

  // Industries
  get('common/industryone/getIndustryJsonInfo', () => ({ industryList: industryTree }))
  // Both paths list the top level of the tree, without the industries below it.
  for (const path of ['common/industryone/select', 'app/job/queryIndustryList'] as const)
    get(path, () => ({ list: industryTree.map(({ id, label }) => ({ id, name: label })) }))
  get('common/industrytwo/getIndustryList', () => ({ list: industries.map(({ id, name }) => ({ id, name })) }))
  get('common/industrytwo/queryIndustryListByKeyword', ({ query: { keyword } }) => ({
    list: findIndustries(keyword).map(({ id, name, parents: [value] }) => ({ id, name, value })),
  }))
  // The same search as above with other field names: here value is the industry and note its first
  // parent, while above value is the parent.
  get('common/industrytwo/queryIndustryListByKeywordV2', ({ query: { keyword } }) => ({
    list: findIndustries(keyword).map(({ id, name: value, parents: [note] }) => ({ id, value, note })),
  }))

  // Jobs: the whole catalogue, single levels, and search by name
  get('common/newjobone/getJobCategoryAll', () => ({ list: jobCategories }))
  get('common/newjobone/getNewJobOneList', () => ({ list: jobCategories.map(({ id, nameOne }) => ({ id, nameOne })) }))
  // Category ids are positions counted from 1, so category 3 is at index 2. An unknown one gives
  // an empty list.
  get('common/newjobtwo/getNewJobTwoListByOneId', ({ query: { id } }) => ({
    list: (jobCategories[id - 1]?.jobTwoList ?? []).map(({ id, nameTwo }) => ({ id, nameTwo })),
  }))
  get('common/newjobthree/getJobThreeListByTwoId', ({ query: { id } }) => ({ list: jobsOfGroup(id) }))
  // The id is part of the path and so arrives as text. Number makes it fit the strict comparison
  // in jobsOfGroup.
  get('common/newjobthree/getJobListByCategoryId/:id', ({ params: { id } }) => ({ list: jobsOfGroup(Number(id)) }))
  get('common/newjobthree/getJobListByHot', () => ({ list: jobs.filter(({ hot }) => hot) }))
  get('common/newjobthree/queryNewJobOneListByKeyword', ({ query: { keyword } }) => ({
    list: searchJobs(keyword).map(({ id, nameThree, nameOne, nameTwo }) => ({ id, nameThree, nameOne, nameTwo })),
  }))
  for (const path of ['common/jobthree/getJobThreeChByKeyword', 'common/newjobthree/getJobThreeChByKeyword'] as const) {
    get(path, ({ query: { keyword } }) => ({
      list: searchJobs(keyword).map(({ id, nameThree }) => ({ id, value: nameThree })),
    }))
  }
  // English names go through suggestions, so the id is the job's position in the jobs table.
  get('common/jobthree/getJobThreeEnByKeyword', ({ query: { keyword } }) => ({ list: suggestions(jobs, 'nameThreeEn', keyword) }))
}
