/*
 * Describes the application form as data and finds the first thing that keeps an application from
 * being submitted. `applicationSteps` picks one of two step lists by `projectCrowd`, and
 * `nextStep` and `firstProblem` both number the steps from 1 by their position in that list.
 * Schools and English tests are separate entries with forms and cards of their own. A falsy
 * `fault` means that there is no problem, both in the fields here and in `firstProblem`.
 */
import type { FormField } from '../forms'
import type { Flag } from '../records'
import type { ChosenProject, EducationEntry, EnglishEntry, ProjectApplication } from './projectApplications'
import { firstError } from '../forms'
import { isEmail, phoneNumberError } from '../validators'

/** A step of the application form. `part` is a component that the step shows besides its `fields`. */
interface ApplicationStep {
  title: string
  /**
   * Data of a part lies outside `fields`, so `firstProblem` has separate checks for the projects,
   * the resume and the signature.
   */
  part?: 'projects' | 'education' | 'english' | 'resume' | 'contract'
  fields: FormField[]
}

/**
 * `bornAbout` only sets where the date picker starts. The date of birth stays a field of its own
 * because `idCard` also takes passport numbers, for which `birthTimeOf` returns ''.
 */
const personFields = (bornAbout: string): FormField[] => [
  { field: 'headImg', label: '照片', as: 'own', optional: true },
  { field: 'userName', label: '中文姓名', missing: '请完善中文姓名' },
  { field: 'firstName', label: '姓氏拼音', hint: 'Surname，如 LI', missing: '请完善姓氏拼音 Surname' },
  { field: 'lastName', label: '名字拼音', hint: 'Given Name，如 XIAOHONG', missing: '名字拼音 Given Name' },
  { field: 'sex', label: '性别', as: 'choice', options: ['男', '女'], missing: '请完善性别' },
  { field: 'idCard', label: '身份证号码', hint: '没有则填护照号', missing: '请完善身份证号码' },
  { field: 'birthTime', label: '出生日期', as: 'date', pickerStart: bornAbout, missing: '请完善出生年月日' },
  { field: 'phone', label: '手机号', as: 'phone', missing: '请完善手机号', fault: phoneNumberError },
  { field: 'email', label: '邮箱', as: 'email', hint: '申请结果会发到这里', missing: '请完善邮箱', fault: (email: string) => !isEmail(email) && '请输入正确邮箱', maxLength: 100 },
  { field: 'wechat', label: '微信号', missing: '请完善微信号' },
]
/**
 * Required as it stands. The pupils' form spreads it into a new object to make it optional, which
 * leaves this one unchanged.
 */
const addressField: FormField = { field: 'address', label: '通讯地址', missing: '请完善通讯地址', maxLength: 200 }
const referrerField: FormField = { field: 'referrer', label: '推荐人', hint: '选填', optional: true }

/**
 * All three fields share the text `missing`, so the message is the same whichever of them is
 * empty.
 */
const contactFields = (label: string, missing: string): FormField[] => [
  { field: 'emergencyContact', label, missing },
  { field: 'emergencyContactRelation', label: '关系', hint: '与申请人的关系，如 母亲', missing },
  { field: 'emergencyContactPhone', label: '电话', as: 'phone', missing },
]

const grades = [...'一二三四五六七八九'].map(number => `${number}年级`).concat('高一', '高二', '高三')
/**
 * The condition of `englishGrades` compares with '无', so that option must keep its exact spelling.
 */
const englishTests = ['剑桥考试系列', 'Lexile分级阅读', 'STAR分级阅读', 'CEFR欧洲框架', '雅思考试', '托福考试', '小托福考试', '无']

/**
 * The order matters: `lastStep` is stored as a position, so moving or inserting a step changes
 * where unfinished applications reopen. `firstProblem` also expects the projects at step 1 and the
 * resume at the last step.
 */
const generalSteps: ApplicationStep[] = [
  { title: '选择项目', part: 'projects', fields: [] },
  { title: '基本信息', fields: [...personFields('2005-06-15'), addressField, referrerField] },
  { title: '教育经历', part: 'education', fields: [] },
  { title: '英语水平', part: 'english', fields: [] },
  { title: '紧急联系人', fields: contactFields('姓名', '请完善紧急联系人') },
  { title: '简历与提交', part: 'resume', fields: [] },
]

/**
 * Here the last step holds the contract, and `firstProblem` sends users there if the guardian's
 * signature is missing.
 */
const pupilSteps: ApplicationStep[] = [
  { title: '选择项目', part: 'projects', fields: [] },
  { title: '基本信息', fields: [
    ...personFields('2013-06-15'),
    { ...addressField, hint: '选填', optional: true },
    referrerField,
    { field: 'ifDrugAllergy', label: '药物过敏', hint: '没有请填“无”', optional: true, maxLength: 200 },
  ] },
  { title: '学校和英语', fields: [
    { field: 'schoolName', label: '学校', missing: '请完善学校', maxLength: 100 },
    { field: 'schoolGrade', label: '年级', as: 'choice', options: grades, missing: '请完善年级' },
    { field: 'englishLevel', label: '英语测评', as: 'choice', options: englishTests, hint: '选填', optional: true },
    { field: 'englishGrades', label: '测评成绩', hint: '选填', optional: true, when: ({ englishLevel }) => englishLevel && englishLevel !== '无' },
  ] },
  { title: '监护人和合同', part: 'contract', fields: contactFields('监护人姓名', '请完善监护人信息') },
]

/** The date of birth, which is part of an identity card number. */
export const birthTimeOf = (idCard: string) => /^\d{6}(\d{4})(\d\d)(\d\d)\d{3}[\dX]$/i.exec(idCard)?.slice(1).join('-') ?? ''

/** Pupils have a shorter form, which their guardian signs. */
export const applicationSteps = (projectCrowd: Flag) => projectCrowd ? pupilSteps : generalSteps

/** The step at which an unfinished form opens. A complete one opens at the first step. */
export function nextStep({ lastStep, projectCrowd }: Pick<ProjectApplication, 'lastStep' | 'projectCrowd'>) {
  // With the six general steps, a `lastStep` of 0 opens step 1, 5 opens step 6, and 6 opens step 1
  // again. Pupils return to step 1 after 4.
  return lastStep < applicationSteps(projectCrowd).length ? lastStep + 1 : 1
}

/**
 * The first problem that prevents the user from submitting the application, and the step where they can fix it.
 * `termId` is 0 if the chosen term has begun.
 */
export function firstProblem(application: ProjectApplication, projects: Pick<ChosenProject, 'projectName' | 'termId'>[]) {
  const { projectCrowd, cvId, goneCvId, resumeName, signUrl } = application
  const steps = applicationSteps(projectCrowd)
  const withoutTerm = projects.find(({ termId }) => !termId)
  // The order of this list decides which problem is reported: projects and terms, then the fields
  // step by step, then the resume and the signature. `flatMap` drops entries with a falsy `fault`,
  // such as the 0 that results when no resume is attached. The result is undefined if nothing
  // remains.
  return [
    { step: 1, fault: projects.length ? withoutTerm && `请重新选择「${withoutTerm.projectName}」的时间段，原来的已经开始` : '请选择项目' },
    ...steps.map(({ fields }, index) => ({ step: index + 1, fault: firstError(fields, application) })),
    { step: steps.length, fault: cvId && cvId === goneCvId && `所附的简历「${resumeName}」已经删除，请换一份，或不附简历` },
    { step: steps.length, fault: projectCrowd && !signUrl && '请监护人签名' },
  ].flatMap(({ step, fault }) => fault ? { step, fault } : [])[0]
}

/**
 * Also true while no level of education is chosen, so a new entry counts as having a major until
 * '高中' is picked. The text must match that option in `entryForms`.
 */
const hasMajor = ({ educationBackground }: Partial<EducationEntry>) => educationBackground !== '高中'

/** The forms to add a school or an English test to an application. */
export const entryForms = {
  education: [
    { field: 'schoolName', label: '学校', hint: '请输入学校名', missing: '请完善学校', maxLength: 100 },
    { field: 'specialtyName', label: '专业', hint: '请输入您的专业', missing: '请完善专业', when: hasMajor },
    { field: 'startTime', label: '入学年份', as: 'year', missing: '请完善入学年份' },
    { field: 'educationBackground', label: '学历（本段）', as: 'choice', options: ['高中', '大专', '本科', '硕士', '博士'], hint: '请选择', missing: '请完善学历' },
    { field: 'gpa', label: '绩点（选填）', hint: '请输入绩点，如3.3/5.0', optional: true },
  ],
  english: [
    { field: 'examName', label: '考试名称', missing: '请完善考试名称' },
    { field: 'score', label: '分数', hint: '请输入得分/总分，如 8/10', missing: '请完善分数' },
    { field: 'examTime', label: '考试时间', as: 'month', missing: '请完善考试时间' },
    { field: 'remark', label: '其他说明', optional: true, maxLength: 200 },
  ],
} satisfies Record<string, FormField[]>
/**
 * The same words name the parts of `ApplicationStep` and the keys of `entryCards`.
 */
export type EntryKind = keyof typeof entryForms

/**
 * Skips empty and false parts, so no separator is left dangling. The result is '' if no part
 * remains.
 */
const joinFacts = (...parts: (string | false)[]) => parts.filter(Boolean).join(' | ')

/** The title and the lines on the card of a school or an English test. */
export const entryCards = {
  // A school with '高中', 2020 and the grade 3.3/5.0 gives the lines "高中 | 2020年入学" and "3.3/5.0". A
  // major that is still stored with such an entry doesn't appear.
  education: (entry: EducationEntry) => ({
    title: entry.schoolName,
    lines: [
      joinFacts(entry.educationBackground, entry.startTime && `${entry.startTime}年入学`),
      joinFacts(hasMajor(entry) && entry.specialtyName, entry.gpa),
    ],
  }),
  // The second line is '' if the entry has no remark.
  english: ({ examName, examTime, score, remark }: EnglishEntry) => ({
    title: examName,
    lines: [joinFacts(examTime, score), remark],
  }),
}
