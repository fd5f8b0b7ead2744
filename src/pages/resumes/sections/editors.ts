import type { SectionEntry } from '@domain/records'
import type { Case } from '@domain/resumes/cases'
import type { EntryField, SectionKey, TextField } from '@domain/resumes/sections'
import type { lookups } from '@/common/lookups'
import type { CaseSource } from '@/components/resumes/CaseLibrary.vue'
import { sections } from '@domain/resumes/sections'
import { plainText } from '@domain/richText'
import { copyText } from '@/platform/device'

/** A field with one line of text. `suggest` contains the sources of suggestions for Chinese and English resumes. */
interface Field {
  name: TextField
  label: string
  /** Title of the list of suggestions, if it differs from the label. */
  title?: string
  hint?: string
  suggest?: readonly (keyof typeof lookups)[]
}

interface Editor {
  /** What an entry of this section is called. */
  entry: string
  fields: Field[]
  /** Label of the description. `hint` is the placeholder in its editor. */
  text: string
  hint: string
  tips: number
  cases: CaseSource
  /** Whether to offer the writing assistant and tutors. */
  withHelp?: boolean
}

const city: Field = { name: 'city', label: '城市', hint: '请输入城市', suggest: ['cities', 'citiesInEnglish'] }
const jobCases: CaseSource = { classes: 18, first: 20, label: '金融行业-证券/基金', ofJobs: true }
const skillCases: CaseSource = { classes: 103, first: 3777, label: '综合' }

/** The fields and texts in the editors of each section. */
export const editors: Record<SectionKey, Editor> = {
  education: {
    entry: '教育经历',
    fields: [
      { name: 'schoolName', label: '学校名', title: '学校', hint: '请输入学校名', suggest: ['schools', 'schoolsInEnglish'] },
      { name: 'specialtyName', label: '专业', hint: '请输入专业', suggest: ['majors'] },
      { name: 'collegeName', label: '学院', hint: '选填' },
      city,
    ],
    text: '描述',
    hint: '输入教育经历...',
    tips: 2,
    cases: { first: 22 },
  },
  practice: {
    entry: '实习工作经历',
    fields: [
      { name: 'companyName', label: '公司', hint: '公司全称' },
      { name: 'jobName', label: '职位', title: '岗位', hint: '请输入角色', suggest: ['jobs', 'jobsInEnglish'] },
      { name: 'bumenName', label: '部门', hint: '选填' },
      city,
    ],
    text: '工作内容',
    hint: '输入工作经历...',
    tips: 4,
    cases: jobCases,
    withHelp: true,
  },
  project: {
    entry: '项目经历',
    fields: [
      { name: 'projectName', label: '项目名称', hint: '一句话说清是什么项目' },
      { name: 'roleInProject', label: '担任角色', hint: '如：项目负责人' },
      city,
    ],
    text: '项目内容',
    hint: '输入项目经历...',
    tips: 50,
    cases: { classes: 129, first: 149, label: '培训经历' },
    withHelp: true,
  },
  research: {
    entry: '研究经历',
    fields: [
      { name: 'researchName', label: '研究名称', hint: '课题或论文题目' },
      { name: 'roleInResearch', label: '担任角色', hint: '如：第一作者' },
      city,
    ],
    text: '研究内容',
    hint: '输入研究经历...',
    tips: 36,
    cases: { classes: 125, first: 36, label: '基础研究' },
    withHelp: true,
  },
  pioneer: {
    entry: '创业经历',
    fields: [
      { name: 'pioneerName', label: '公司', hint: '公司或项目名称' },
      { name: 'roleInPioneer', label: '担任角色', hint: '如：联合创始人' },
      city,
    ],
    text: '创业内容',
    hint: '输入创业经历...',
    tips: 4,
    cases: { first: 127 },
  },
  schoolyard: {
    entry: '组织及活动经历',
    fields: [
      { name: 'activityName', label: '组织或活动', hint: '如：校学生会' },
      { name: 'roleInActivity', label: '担任角色', hint: '如：外联部部长' },
      { name: 'bumenName', label: '部门', hint: '选填' },
      city,
    ],
    text: '活动内容',
    hint: '输入校园组织活动经历...',
    tips: 130,
    cases: { classes: 25, first: 26, label: '学生组织' },
    withHelp: true,
  },
  custom: {
    entry: '经历',
    fields: [
      { name: 'customName', label: '名称', hint: '显示为标题' },
      { name: 'customOne', label: '角色', hint: '显示在标题后面，选填' },
      city,
    ],
    text: '描述',
    hint: '输入描述...',
    tips: 4,
    cases: jobCases,
  },
  cert: {
    entry: '证书',
    fields: [
      { name: 'cert', label: '名称', hint: '证书或奖项名称' },
      { name: 'certDes', label: '说明', hint: '选填，部分模板会显示' },
    ],
    text: '',
    hint: '',
    tips: 44,
    cases: skillCases,
  },
  skillOrCert: { entry: '技能', fields: [], text: '', hint: '', tips: 44, cases: skillCases },
  skill: { entry: '专业技能', fields: [], text: '专业技能', hint: '输入专业技能...', tips: 44, cases: skillCases },
  personal: { entry: '个人总结', fields: [], text: '个人总结', hint: '输入个人总结...', tips: 117, cases: { first: 128 } },
}

/** Fields that don't count as content if all others are empty. */
const details: EntryField[] = ['customModuleId', 'ifFulltime', 'rankingType']

/** Whether anything was filled in. */
export function hasContent(section: SectionKey, item: Partial<SectionEntry>) {
  return sections[section].fields.some(field => !details.includes(field) && item[field] && item[field] !== '0')
}

/** Copies an example to the clipboard. Certificates and skills only need parts of it. */
export const copyExample = ({ caseContent }: Case) => copyText(plainText(caseContent), '已复制，可以粘贴需要的部分')
