import type { Area } from '../api'
import { badgeOf } from '@domain/resumes/paper/university'
import { cityEntries, cityTable } from '@domain/tables/cities'
import { industries, industryTree } from '@domain/tables/industries'
import { jobCategories, jobs } from '@domain/tables/jobs'
import { provinceOf, regions } from '@domain/tables/regions'
import { findSchools, schools } from '@domain/tables/schools'
import { lazy } from '../lazy'
import { isTestable } from '../services/career/library'
import { subjectsCalled } from '../services/career/search'
import { searchJobs } from '../services/professions/professions'
import { cityOf } from '../territory'

const eachOnce = <Entry extends { value: string }>(entries: Entry[]) => {
  const names = new Set<string>()
  return entries.filter(({ value }) => !names.has(value) && names.add(value))
}

/** Rows whose name holds the text, capitals or not: first those that begin with it, and each name once. */
function suggestions<Row extends object>(rows: readonly Row[], name: keyof Row, text: string) {
  const wanted = text.trim().toLowerCase()
  const called = rows
    .map((row, index) => ({ id: index + 1, value: String(row[name]) }))
    .filter(({ value }) => wanted && value.toLowerCase().includes(wanted))
  return eachOnce([...called.filter(({ value }) => value.toLowerCase().startsWith(wanted)), ...called]).slice(0, 50)
}

const schoolsCalled = (text: string) =>
  findSchools(text).slice(0, 50).map(({ id, name }) => ({ id, value: name }))

const hotSchools = ['清华大学', '北京大学', '浙江大学', '上海交通大学', '复旦大学', '南京大学', '武汉大学', '华中科技大学', '中山大学', '四川大学', '西安交通大学', '哈尔滨工业大学']

const jobsOfGroup = (id: number) =>
  jobCategories.flatMap(category => category.jobTwoList).find(group => group.id === id)?.newJobThreeList ?? []

/** Cities below their provinces. */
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

/** The look-ups behind every picker. They need no login. */
export const tables: Area = ({ guest: { get } }, { schoolStudents }) => {
  // Schools
  get('common/schoolinfo/getSchoolListByKeyword/:text', ({ params: { text } }) => ({
    schoolInfoEntityList: [
      ...schoolStudents.schools(text).filter(({ value }) => !schools.some(({ name }) => name === value)),
      ...schoolsCalled(text),
    ],
  }))
  get('common/schoolinfo/getSchoolListAndSchoolBadgeByKeyword/:text', ({ params: { text } }) => ({ schoolInfoEntityList: schoolsCalled(text) }))
  get('common/schoolinfo/getEnSchoolListByKeyword/:text', ({ params: { text } }) => ({ schoolInfoEntityList: suggestions(schools, 'nameEn', text) }))
  get('common/schoolinfo/getHotSchoolList', () => ({
    schoolInfoEntityList: schools
      .filter(({ name }) => hotSchools.includes(name))
      .map(({ id, name }) => ({ id, schoolName: name })),
  }))
  // No school has given us its badge: its name stands for it.
  get('common/schoolbadge/selectSchoolBadgeBySchoolName', ({ query }) => ({
    list: schools
      .filter(({ name }) => name === query.schoolName)
      .map(school => ({ id: school.id, schoolBadgeUrl: badgeOf(school) })),
  }))

  // Majors and cities
  get('common/professionalinfo/getProfessionalListByKeyword/:text', ({ params: { text } }) => ({
    list: eachOnce(subjectsCalled(1, text).map(({ id, name: value }) => ({ id, value }))),
  }))
  get('common/city/getCityChByCityName/:text', ({ params: { text } }) => ({ city: suggestions(cityTable, 'cityName', text.replace(/(?<=..)市$/, '')) }))
  get('common/city/getCityEnByCityName/:text', ({ params: { text } }) => ({ city: suggestions(cityTable, 'pinyin', text) }))

  get('common/activeCity', ({ network }) => ({ activeCity: cityOf(network) }))
  get('common/province/getCityJsonInfo', () => ({ cityList: provinces() }))

  // Industries
  get('common/industryone/getIndustryJsonInfo', () => ({ industryList: industryTree }))
  for (const path of ['common/industryone/select', 'app/job/queryIndustryList'] as const)
    get(path, () => ({ list: industryTree.map(({ id, label }) => ({ id, name: label })) }))
  get('common/industrytwo/getIndustryList', () => ({ list: industries.map(({ id, name }) => ({ id, name })) }))
  get('common/industrytwo/queryIndustryListByKeyword', ({ query: { keyword } }) => ({
    list: subjectsCalled(2, keyword).filter(isTestable).map(({ id, name, parents: [value] }) => ({ id, name, value })),
  }))
  get('common/industrytwo/queryIndustryListByKeywordV2', ({ query: { keyword } }) => ({
    list: subjectsCalled(2, keyword)
      .filter(isTestable)
      .map(({ id, name: value, parents: [note] }) => ({ id, value, note })),
  }))

  // Jobs: the catalogue whole, level by level, and by a part of the name
  get('common/newjobone/getJobCategoryAll', () => ({ list: jobCategories }))
  get('common/newjobone/getNewJobOneList', () => ({ list: jobCategories.map(({ id, nameOne }) => ({ id, nameOne })) }))
  get('common/newjobtwo/getNewJobTwoListByOneId', ({ query: { id } }) => ({
    list: (jobCategories[id - 1]?.jobTwoList ?? []).map(({ id, nameTwo }) => ({ id, nameTwo })),
  }))
  get('common/newjobthree/getJobThreeListByTwoId', ({ query: { id } }) => ({ list: jobsOfGroup(id) }))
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
  get('common/jobthree/getJobThreeEnByKeyword', ({ query: { keyword } }) => ({ list: suggestions(jobs, 'nameThreeEn', keyword) }))
}
