import type { SectionKey } from '../resumes/sections'
import type { Flag } from './people'
import type { Stored } from './stored'

/** 0 Chinese, 1 English. */
export type Lang = 0 | 1

/** Layout and colours of a resume. The values are those that the style panel offers. */
export interface ResumeStyle {
  themeColor: string
  mainFontColor: string
  secondFontColor: string
  /** 0 to 4 Chinese faces, 10 to 13 English ones. */
  fontFamily: number
  /** 10 to 16. */
  fontSize: number
  /** Steps of 12 to 25; fitting on one page may go a little further. */
  lineHeight: number
  moduleMargins: number
  /** 5, 10, 15, 20 or 25. */
  pageMargins: number
  /** 0 to 6. */
  titleLetterSpacing: number
  /** Heading of an entry: 1 in one line, 0 in two. */
  titleType: Flag
  /** 0 left-aligned columns, 1 centred ones, 2 one joined run. */
  titleAlign: 0 | 1 | 2
  /** 0 as words, 1 as "2021.03". */
  dateType: Flag
  /** Dates on the right (1) or in a column on the left (0). */
  dateAlignType: Flag
  /** "-" between the parts of a joined run. */
  delimiter: Flag
  showCity: Flag
  /** English degree line: "BSc, Physics" (0) or "BSc in Physics" (1). */
  eduStyleEn: Flag
  /** Basic information: 0 centred, 1 left, 2 right. */
  composing: 0 | 1 | 2
  /** How the basic information is labelled. */
  showName: 0 | 1 | 2
  /** Background of the page; 0 for none. */
  cvBgId: number
  cvBgType: number
  /** Titles of sections: -1 as the template has them, 0 underlined, 1 on a band, 2 behind a block. */
  bigTitle: -1 | 0 | 1 | 2
  /** Colours of such titles, as places in `titleColours`: the text, the text on a band, and line, band or block. */
  fontColor: number
  titleBackgroundFontColor: number
  titleLineColor: number
  /** Kept for pages that send it back; nothing is drawn with it. */
  titleBackgroundColor: number
}

/** One section of a resume, added or not. Several may be custom ones. */
export interface ModuleRow extends Stored {
  resumeId: number
  resumeModule: SectionKey
  customModuleName: string
  /** Position among the rows, from 1. */
  sort: number
  /** 1 on the resume, 0 waiting among the optional ones, -1 deleted, -2 begun and still without an entry. */
  delFlag: 1 | 0 | -1 | -2
  isShow?: boolean
}

/** An entry of a section. The fields beside these are those of its kind, as `domain/sections` lists them. */
export interface SectionItem extends Stored {
  resumeId: number
  sort: number
  /** 1 present, 0 removed or not yet filled in. */
  delFlag: Flag
  isShow?: boolean
  startTime?: string
  endTime?: string
  /** 1 while it goes on, whatever `endTime` holds. */
  ifNow?: Flag
  city?: string
  country?: string
  /** The field that the check found missing. */
  ifAddBackground?: string
  /** 1 while its facts are those of the sample that it began with. */
  borrowed?: Flag
  /** The text that it began with, as long as a sentence of it is left. */
  borrowedText?: string
  /** The entry of another resume that it was made from. */
  copyOf?: number
  /** The name under which it began on its owner's device: however often that is sent, it is one. */
  begun?: string
  /** Entries of a group of skills or certificates. */
  skillorcertInfoEntityList?: SkillEntry[]
  [field: string]: any
}

export interface SkillEntry extends Stored {
  mainId: number
  name: string
  describe: string
  sort: number
  /** 1 while it stands as in the sample that the resume began with. */
  borrowed?: Flag
  /** The id under which it began on its owner's device: however often that is sent, it is one. */
  begun?: string
}

/** A resume as it is stored. */
export interface ResumeRecord extends Stored, ResumeStyle {
  userId: number
  /** Public id: the only key of shared links. */
  desId: string
  resumeName: string
  lang: Lang
  /** The template it was made from. */
  tmplId: number
  /** 0 general, 1 university template. */
  tmplCateg: Flag
  styleId: number
  /** The one resume that applications use. */
  ifOnline: Flag
  delFlag: Flag
  /** Score of the last check, 0 to 100. */
  ranking: number
  /** How complete it is, in percent. */
  score: number
  /** The end of the membership after which its owner chose to keep this one usable. */
  keptAfter: string
  ifHideInfo: Flag
  schoolId: number
  universityTmplBg1: string
  universityTmplBg2: string
  schoolBadge: string
  universityMottoTitle: string
  universityMotto: string
  ifShowUniversityMotto: Flag
  changeUniversityNotice: Flag
  /** The paid service for which a tutor revises it: it isn't one of the tutor's own. */
  serviceItemId?: number
}

/** How good each side of a resume is, 0 to 100. What nobody has written of yet has 0. */
export interface ResumeSides {
  /** How complete it is. */
  integrityScore: number
  /** How it is told. */
  expressionScore: number
  educationScore: number
  projectScore: number
  workScore: number
  /** Skills and certificates. */
  skillcertScore: number
}

/** A resume with its sections in their order and their entries, as the app shows and prints it. */
export interface Resume extends ResumeRecord, Partial<ResumeSides> {
  /** 0 while the end of a membership keeps it closed to changes. Only its own pages hear of it. */
  ifUsable?: Flag
  /** The school whose dress it wears, in its own language. */
  universityName?: string
  sort: ModuleRow[]
  info: [Record<SectionKey, SectionItem[]>]
}

/** Who the resume is about. Codes as in `domain/resumeCodes`. */
export interface CvBasic extends Stored {
  resumeId: number
  name: string
  headImg: string
  /** The photo of the library that `headImg` shows; 0 for none. */
  headImgId: number
  phone: string
  email: string
  wechat: string
  qq: string
  website: string
  gender: number | ''
  birthday: string
  birthdayShow: number
  height: string
  weight: string
  ethnic: string
  hometown: string
  politicalStatus: string
  marriage: string
  nowCityName: string
  targetCityName: string
  expectIndustry: string
  expectJob: string
  expectSalary: string
  minSalary: string
  maxSalary: string
  seniority: string
  grade: string
  applyStatus: number | ''
  onceAWeek: string
  internship: string
  internshipStart: string
  internshipEnd: string
  joinTime: string
}

/** A resume as lists show it. */
export interface ListedResume extends Pick<
  ResumeRecord,
  'id' | 'desId' | 'resumeName' | 'lang' | 'styleId' | 'themeColor' | 'tmplCateg' | 'ranking' | 'score' | 'gmtModify'
> {
  /** Whom it is about: a friend's may lie among one's own. */
  ownerName: string
  /** 0 while the end of a membership keeps it closed. */
  ifUsable: Flag
  /** 1 once it has become a sample for others. */
  ifTmpl: Flag
  /** Whether its owner is asked to offer it as a sample. */
  ifShowDaniuTip: boolean
}

/** A photo that its owner keeps for all their resumes. */
export interface Photo extends Stored {
  userId: number
  headImg: string
}

/** The offer of a resume as a sample for others, with what it doesn't show of its owner. */
export interface SampleApplication {
  /** The resume. */
  id: number
  name: string
  industry: string
  job: string
  lang: Lang
  school: string
  /** What the resume was written for, by name and by code. */
  apply: string
  applyId: number | ''
  ifHideEduInfo: Flag
  ifHideEduTime: Flag
  ifHideJobInfo: Flag
  ifHideJobTime: Flag
  ifHideProjectInfo: Flag
  ifHideHeadImgInfo: Flag
}

/**
 * An offered resume, as it waits for the staff and as they decided. What is published never shows name, phone and
 * mail.
 */
export interface OfferedResume extends Stored, Omit<SampleApplication, 'id' | 'apply' | 'applyId'> {
  userId: number
  resumeId: number
  apply: number
  status: 'submitted' | 'published' | 'refused'
  /** What others see of it, once it is published. */
  sample?: Sample
}

/** A tag that a user has given, to a resume for instance. */
export interface TagBusiness extends Stored { userId: number, businessId: number, useType: number, name: string }

/** A whole sample resume, made for one kind of applicant. */
export interface Sample {
  /** The id under which it is offered. */
  tmplId: number
  category: string
  lang: Lang
  /** The template that suits it. */
  styleId: number
  /** The job it is written for, always in Chinese, and where that stands in the tables of jobs and industries. */
  jobName: string
  jobClass: string
  industry: string
  title: string
  intro: string
  /** What its owner wants it to be found by. */
  tags?: string[]
  /** Shown in the sample, and never handed to who begins with it. */
  photo?: string
  basic: Record<string, string | number>
  sort: { resumeModule: SectionKey, customModuleName: string, delFlag: 0 | 1 }[]
  info: Partial<Record<SectionKey, Record<string, any>[]>>
}
