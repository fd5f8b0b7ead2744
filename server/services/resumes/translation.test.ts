/*
 * Checks what the resume dictionaries give between Chinese and English, from single names up to a
 * whole resume. Many cases pass a small record to `translateFields`, where the key picks the
 * dictionary and the last argument the target language: 1 is English, 0 is Chinese. A text that
 * the dictionaries don't know must come back unchanged, so some cases expect their own input. Only
 * the case about titles in a resume creates services and stores data.
 */
import { samples } from '@domain/resumes/samples'
import { expect, it } from 'vitest'
import { createServices } from '..'
import { emptySource } from './resumes'
import { translatedResume, translateEntry, translateFields } from './translation'
import { westernName } from './translation/names'
import { translateSentences } from './translation/sentences'
import { translateSectionTitle } from './translation/titles'

// 欧阳 alone is read as surname 欧 and given name 阳, but in 欧阳晓 it is the surname. 𬭎 and 𠮷 take two
// UTF-16 units each, so splitting a name by index would break them.
it.each([
  ['刘思彤', 'Sitong Liu'],
  ['欧阳晓', 'Xiao Ouyang'],
  ['欧阳', 'Yang Ou'],
  ['单', 'Shan'],
  ['申屠晓明', 'Xiaoming Shentu'],
  ['张𬭎', 'Hong Zhang'],
  ['𠮷田', '𠮷田'],
  ['扎西多吉', 'Zhaxiduoji'],
  ['阿依努尔·买买提', 'Ayinuer Maimaiti'],
  ['阿依努尔．买买提', 'Ayinuer Maimaiti'],
  ['Joy Song', 'Joy Song'],
])('%s is %s in English', (name, english) => {
  expect(westernName(name)).toBe(english)
})

// A row fits here only if it holds both ways. 面议 does, although 薪资面议 is also Negotiable: the way
// back has to give the first of the two.
it.each([
  ['jobName', '用户运营实习生', 'User Operations Intern'],
  ['jobName', '前端开发实习生', 'Front-End Development Intern'],
  ['jobName', '初中数学教师', 'Junior High School Math Teacher'],
  ['cert', '大学英语六级（563分）', 'College English Test Band 6 (CET-6): 563'],
  ['cert', '导游证', 'Tour Guide Certificate'],
  ['collegeName', '数学与统计学院', 'School of Mathematics and Statistics'],
  ['collegeName', '哲学系', 'Department of Philosophy'],
  ['specialtyName', '英语（师范）', 'English (Teacher Education)'],
  ['hometown', '浙江杭州', 'Hangzhou, Zhejiang'],
  ['expectSalary', '8000-10000元/月', 'RMB 8000-10000/month'],
  ['expectSalary', '150-200元', 'RMB 150-200'],
  ['expectSalary', '面议', 'Negotiable'],
  ['jobName', '门诊护士', 'Outpatient Nurse'],
  ['grade', '研二在读', 'Second-Year Master\'s Student'],
  ['grade', '2027届', 'Class of 2027'],
  ['grade', '2025级', 'Enrolled in 2025'],
])('%s: %s is %s in the other language, and back', (field, chinese, english) => {
  expect(translateFields({ [field]: chinese }, 1)).toEqual({ [field]: english })
  expect(translateFields({ [field]: english }, 0)).toEqual({ [field]: chinese })
})

it('translates jobs, departments and certificates by their parts', () => {
  // Here `name` is the name of a skill, not of a person. 电工证 may be looked up as a certificate
  // because it ends in 证.
  const known = { jobName: '火锅店副店长', bumenName: '财务部', cert: '高中语文教师资格证书', roleInActivity: '学生会主席', name: '电工证' }
  expect(translateFields(known, 1)).toEqual({
    jobName: 'Hot Pot Restaurant Deputy Store Manager',
    bumenName: 'Finance Department',
    cert: 'High School Chinese Teaching Qualification Certificate',
    roleInActivity: 'Student Union President',
    name: 'Electrician Certificate',
  })
  expect(translateFields({ jobName: '外贸业务助理', ethnic: '回族', name: '口译' }, 1))
    .toEqual({ jobName: 'Foreign Trade Sales Assistant', ethnic: 'Hui', name: 'Interpreting' })
  // `bumenName` also lists departments without their ending " Department", so a bare Marketing can
  // lead to 市场部.
  expect(translateFields({ jobName: 'HR Assistant', bumenName: 'Marketing' }, 0)).toEqual({ jobName: '人事助理', bumenName: '市场部' })
  // Word order differs by job: 主班 moves to the front as Lead, while 副 in 火锅店副店长 above stays behind
  // the restaurant.
  const titles = ['产品经理助理', '市场实习', '幼儿园主班老师'].map(jobName => translateFields({ jobName }, 1).jobName)
  expect(titles).toEqual(['Product Manager Assistant', 'Marketing Intern', 'Lead Kindergarten Teacher'])
  // Japanese is a cuisine here, and 日语 would be the language. The rest of the result is left open.
  expect(translateFields({ jobName: 'Japanese Chef' }, 0).jobName).not.toContain('日语')
  // A name known only in part stays whole, rather than becoming a mix of both languages.
  expect(translateFields({ roleInActivity: '副书记', cert: '消防证' }, 1)).toEqual({ roleInActivity: '副书记', cert: '消防证' })
  expect(translateFields({ jobName: 'Marketing Officer' }, 0).jobName).toBe('市场专员')
  const states = ['2027届本科毕业生', '2027届本科 每周到岗4天', '99届'].map(grade => translateFields({ grade }, 1).grade)
  expect(states).toEqual(['Class of 2027', '2027届本科 每周到岗4天', '99届'])
})

it('a 班长 leads a shift at work, and a class at school', () => {
  expect(translateFields({ jobName: '班长', roleInActivity: '班长' }, 1)).toEqual({ jobName: 'Shift Leader', roleInActivity: 'Class President' })
})

it('finds schools without their article and by a former name, and tells namesakes apart by the profile', () => {
  const names = ['University of Manchester', 'The University of Manchester', 'Tibet University', 'Northeastern University']
  expect(names.map(schoolName => translateFields({ schoolName }, 0).schoolName)).toEqual(['曼彻斯特大学', '曼彻斯特大学', '西藏大学', 'Northeastern University'])
  // The profile's 东北大学 has this same English name, so `translateEntry` puts it into the entry
  // before the lookup that would find the name ambiguous.
  expect(translateEntry(0, { schoolName: 'Northeastern University' }, { schoolName: '东北大学' }).schoolName).toBe('东北大学')
})

it('translates places to the usual English names of cities, and back from any of their names', () => {
  expect(translateFields({ city: '乌鲁木齐' }, 1).city).toBe('Urumqi')
  // A district or county after a city is dropped, as 沛县 after 徐州, but 平遥县 directly after its
  // province is kept.
  const places = [
    ['浙江省杭州市西湖区', 'Hangzhou, Zhejiang'],
    ['新疆喀什', 'Kashgar, Xinjiang'],
    ['喀什地区', 'Kashgar'],
    ['安徽六安', 'Lu\'an, Anhui'],
    ['云南省', 'Yunnan'],
    ['山西省平遥县', 'Pingyao, Shanxi'],
    ['江苏徐州沛县', 'Xuzhou, Jiangsu'],
    ['云南省红河州', 'Honghe, Yunnan'],
    ['远程', '远程'],
  ]
  expect(places.map(([hometown]) => translateFields({ hometown }, 1).hometown))
    .toEqual(places.map(([, english]) => english))
  expect(translateFields({ targetCityName: '杭州、马德里' }, 1).targetCityName).toBe('Hangzhou, Madrid')
  // 苏州 and 宿州 are both spelled Suzhou, so the province has to decide.
  expect(['Urumqi', 'Wulumuqi', 'Kashgar', 'Suzhou, Anhui'].map(city => translateFields({ city }, 0).city))
    .toEqual(['乌鲁木齐', '乌鲁木齐', '喀什', '安徽宿州'])
})

it('translates the titles of sections, and keeps those that it doesn\'t know', async () => {
  const { resumes, users } = createServices()
  const user = users.create({ tel: '13800000000' })
  // The keys are kinds of sections. 教学经历 stands under `schoolyard`, so its words must count for
  // more than its place.
  const titles = { schoolyard: '教学经历', personal: '研究兴趣', research: '论文成果', skill: '外语能力及证书', practice: '我在厂里的日子' }
  const source = emptySource(0)
  // Rows without an entry in `titles` keep their own title, which is how `education` gets tested
  // too.
  const sort = source.sort.map(row => ({ ...row, customModuleName: titles[row.resumeModule as 'skill'] ?? row.customModuleName }))
  const resume = resumes.whole(resumes.create(user, { ...source, sort }))
  const inEnglish = translatedResume(resume, resumes.basic(resume.id), 1, user)
  // This translator hands its lines back, so a title that the dictionaries don't know stays
  // Chinese.
  const found = await translateSentences(resume, inEnglish, async lines => lines)
  const english = (key: string) => found.sort.find(({ resumeModule }) => resumeModule === key)?.customModuleName
  expect([...Object.keys(titles), 'education'].map(english)).toEqual([
    'TEACHING EXPERIENCE',
    'RESEARCH INTERESTS',
    'PUBLICATIONS',
    'SKILLS',
    '我在厂里的日子',
    'EDUCATION',
  ])
})

it('can translate the title of each section in the samples', () => {
  const rows = samples.flatMap(({ lang, sort }) => sort.map(row => ({ to: lang ? 0 as const : 1 as const, row })))
  // A title that comes back unchanged counts as untranslated. Comparing the list itself, not its
  // length, makes a failure show which titles are missing.
  const left = rows.filter(({ to, row }) => translateSectionTitle(to, row) === row.customModuleName)
  expect(left.map(({ row }) => row.customModuleName)).toEqual([])
})
