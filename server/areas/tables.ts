import type { Area } from '../api'
import { badgeOf } from '@domain/resumes/paper/university'
import { cityEntries, cityTable } from '@domain/tables/cities'
import { industries, industryTree } from '@domain/tables/industries'
import { jobCategories, jobs } from '@domain/tables/jobs'
import { majors } from '@domain/tables/majors'
import { provinceOf, regions } from '@domain/tables/regions'
import { findSchools, schools } from '@domain/tables/schools'
import { once } from '../once'
import { industriesMeant } from '../services/professions/industries'
import { searchJobs } from '../services/professions/professions'

/** Rows whose name holds the text, capitals or not: first those that begin with it, and each name once. */
function search<Row extends object>(rows: readonly Row[], name: keyof Row, text: unknown, limit = 50) {
  const wanted = String(text ?? '').trim().toLowerCase()
  if (!wanted)
    return []
  const hits = rows
    .map((row, index) => ({
      id: index + 1,
      ...row,
      value: String(row[name]),
      at: String(row[name]).toLowerCase().indexOf(wanted),
    }))
    .filter(({ at }) => at >= 0)
  const names = new Set<string>()
  return [...hits.filter(({ at }) => at === 0), ...hits.filter(({ at }) => at > 0)]
    .filter(({ value }) => !names.has(value) && names.add(value))
    .slice(0, limit)
}

const suggestions = <Row extends object>(rows: readonly Row[], name: keyof Row, text: unknown) =>
  search(rows, name, text).map(({ id, value }) => ({ id, value }))

/** 电影院 begins with an industry's name, 建材 is short for one. */
function isLike(text: string, name: string) {
  let at = -1
  const holdsAll = [...text].every(letter => (at = name.indexOf(letter, at + 1)) >= 0)
  return (text.length > 1 && text[0] === name[0] && holdsAll) || name.split('与').some(part => text.startsWith(part))
}

/**
 * Industries called so, then what people mean by it, then those of the main industries called so. Where nothing is, a
 * 服装厂, 早教中心 or 餐饮行业 is found by what it is about.
 */
function industriesCalled(text: string): typeof industries {
  const mains = new Set(search(industries, 'main', text).map(({ value }) => value))
  const called = search(industries, 'name', text).map(({ id }) => industries[id - 1])
  const found = new Set([...called, ...industriesMeant(text), ...industries.filter(({ main }) => mains.has(main))])
  const [, subject, place] = /^(.+?)(行?业|公司|[厂店班]|中心|机构)$/.exec(text.trim()) ?? []
  if (found.size)
    return [...found]
  if (!subject)
    return industries.filter(({ name }) => isLike(text.trim(), name))
  return [...new Set([...industriesCalled(subject), ...industriesMeant(place === '店' ? '门店' : '')])]
}

const schoolsCalled = (text: string) =>
  findSchools(text).slice(0, 50).map(({ id, name }) => ({ id, value: name }))

const hotSchools = ['清华大学', '北京大学', '浙江大学', '上海交通大学', '复旦大学', '南京大学', '武汉大学', '华中科技大学', '中山大学', '四川大学', '西安交通大学', '哈尔滨工业大学']

const jobsOfGroup = (id: number) =>
  jobCategories.flatMap(category => category.jobTwoList).find(group => group.id === id)?.newJobThreeList ?? []

/** Cities below their provinces. */
const provinces = once(() =>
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
  get('common/professionalinfo/getProfessionalListByKeyword/:text', ({ params: { text } }) => ({ list: suggestions(majors, 'name', text) }))
  get('common/city/getCityChByCityName/:text', ({ params: { text } }) => ({ city: suggestions(cityTable, 'cityName', text) }))
  get('common/city/getCityEnByCityName/:text', ({ params: { text } }) => ({ city: suggestions(cityTable, 'pinyin', text) }))

  get('common/province/getCityJsonInfo', () => ({ cityList: provinces() }))

  // Industries
  get('common/industryone/getIndustryJsonInfo', () => ({ industryList: industryTree }))
  for (const path of ['common/industryone/select', 'app/job/queryIndustryList'] as const)
    get(path, () => ({ list: industryTree.map(({ id, label }) => ({ id, name: label })) }))
  get('common/industrytwo/getIndustryList', () => ({ list: industries.map(({ id, name }) => ({ id, name })) }))
  get('common/industrytwo/queryIndustryListByKeyword', ({ query: { keyword } }) => ({
    list: industriesCalled(keyword).map(({ id, name, main }) => ({ id, name, value: main })),
  }))
  get('common/industrytwo/queryIndustryListByKeywordV2', ({ query: { keyword } }) => ({
    list: industriesCalled(keyword).map(({ id, name, main }) => ({ id, value: name, note: main })),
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
