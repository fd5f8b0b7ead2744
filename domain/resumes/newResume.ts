import type { Lang, ResumeRecord, Stored } from '../records'

/** Stored name of every online resume. */
export const onlineName = '在线简历移动端'

/** Default values of a new resume. */
export const newResume: Omit<ResumeRecord, keyof Stored | 'userId' | 'desId'> = {
  resumeName: '未命名的简历',
  lang: 0,
  tmplId: 0,
  tmplCateg: 0,
  styleId: 3,
  ifOnline: 0,
  delFlag: 1,
  ranking: 0,
  score: 0,
  keptAfter: '',
  ifHideInfo: 0,
  schoolId: 0,
  universityTmplBg1: '',
  universityTmplBg2: '',
  schoolBadge: '',
  universityMottoTitle: '',
  universityMotto: '',
  ifShowUniversityMotto: 0,
  changeUniversityNotice: 0,
  themeColor: '#000000',
  mainFontColor: '#000000',
  secondFontColor: '#FFFFFF',
  fontFamily: 1,
  fontSize: 12,
  lineHeight: 14,
  moduleMargins: 14,
  pageMargins: 15,
  titleLetterSpacing: 0,
  titleType: 0,
  titleAlign: 0,
  dateType: 1,
  dateAlignType: 1,
  delimiter: 1,
  showCity: 1,
  eduStyleEn: 0,
  composing: 1,
  showName: 0,
  cvBgId: 0,
  cvBgType: 0,
  bigTitle: -1,
  fontColor: 1,
  titleBackgroundFontColor: 1,
  titleLineColor: 1,
  titleBackgroundColor: 1,
}

const fieldsSetByServer = ['lang', 'tmplId', 'ifOnline', 'delFlag', 'ranking', 'score', 'keptAfter'] as const
type EditableField = Exclude<keyof typeof newResume, typeof fieldsSetByServer[number]>
/** The fields that users can change. The server sets the others. */
export const editableFields = (Object.keys(newResume) as (keyof typeof newResume)[]).filter(
  (field): field is EditableField => !(fieldsSetByServer as readonly string[]).includes(field),
)

/** Accepted ranges of numeric settings. They are wider than those that the app offers. */
export const settingLimits: Partial<Record<keyof typeof newResume, readonly [minimum: number, maximum: number]>> = {
  fontSize: [8, 30],
  lineHeight: [5, 60],
  moduleMargins: [0, 100],
  pageMargins: [0, 100],
  titleLetterSpacing: [0, 50],
  fontColor: [1, 12],
  titleBackgroundFontColor: [1, 12],
  titleLineColor: [1, 12],
  titleBackgroundColor: [1, 12],
}

/** The default groups in the section for skills and certificates. */
export const skillGroups = (lang: Lang) => ([['技能', 'Skills'], ['证书', 'Certificates'], ['爱好', 'Interests'], ['其他', 'Others']] as const)
  .map((names, index) => ({ type: String(index + 1), customName: names[lang], skillorcertInfoEntityList: [] }))
