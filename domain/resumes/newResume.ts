import type { CvBasic, Lang, ResumeRecord, Stored } from '../records'

/** What the online resume is called as long as it is that. */
export const onlineName = '在线简历移动端'

/** What every new resume begins with. */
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

const decided = ['lang', 'tmplId', 'ifOnline', 'delFlag', 'ranking', 'score', 'keptAfter'] as const
type Writable = Exclude<keyof typeof newResume, typeof decided[number]>
/** What the owner can change of a resume itself. Scores, ownership and the online mark are the server's. */
export const writable = (Object.keys(newResume) as (keyof typeof newResume)[]).filter(
  (field): field is Writable => !(decided as readonly string[]).includes(field),
)

/**
 * From where to where a size or a place in a palette may go. The style panel offers less, and fitting on one page a
 * little more.
 */
export const sizes: Partial<Record<keyof typeof newResume, readonly [least: number, most: number]>> = {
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

/** Basic information of which nothing is known yet. */
export const emptyBasic: Omit<CvBasic, keyof Stored | 'resumeId'> = {
  name: '',
  headImg: '',
  headImgId: 0,
  phone: '',
  email: '',
  wechat: '',
  qq: '',
  website: '',
  gender: '',
  birthday: '',
  birthdayShow: 0,
  height: '',
  weight: '',
  ethnic: '',
  hometown: '',
  politicalStatus: '',
  marriage: '',
  nowCityName: '',
  targetCityName: '',
  expectIndustry: '',
  expectJob: '',
  expectSalary: '',
  minSalary: '',
  maxSalary: '',
  seniority: '',
  grade: '',
  applyStatus: '',
  onceAWeek: '',
  internship: '',
  internshipStart: '',
  internshipEnd: '',
  joinTime: '',
}

/** The groups with which skills and certificates begin. */
export const skillGroups = (lang: Lang) => ([['技能', 'Skills'], ['证书', 'Certificates'], ['爱好', 'Interests'], ['其他', 'Others']] as const)
  .map((names, index) => ({ type: String(index + 1), customName: names[lang], skillorcertInfoEntityList: [] }))
