import type { emptyBasic } from '../resumes/personalDetails'
import type { CodeFields, EntryField, SectionKey } from '../resumes/sections'
import type { Flag } from './people'
import type { Stored } from './stored'

/** 0 Chinese, 1 English. */
export type Lang = 0 | 1

/** Layout and colours of a resume. The values are those that the style panel offers. */
export interface ResumeStyle {
  themeColor: string
  mainFontColor: string
  secondFontColor: string
  /** Id of a font in `domain/resumes/paper/fonts.ts`: 0 to 4 are Chinese, 10 to 13 English. */
  fontFamily: number
  /** In px, 10 to 16. */
  fontSize: number
  /** Roughly ten times the CSS line height: 12 to 25. */
  lineHeight: number
  /** Space between sections in px. */
  moduleMargins: number
  /** In mm: 5, 10, 15, 20 or 25. */
  pageMargins: number
  /** In px, 0 to 6. */
  titleLetterSpacing: number
  /** Whether the heading of an entry takes one line (1) or two (0). */
  titleType: Flag
  /** Layout of an entry's heading: 0 left-aligned columns, 1 centred columns, 2 a continuous text such as "甲公司-会计". */
  titleAlign: 0 | 1 | 2
  /** The format of dates: 0 "2021年03月" or "Mar. 2021", 1 "2021.03". */
  dateType: Flag
  /** Dates on the right (1) or in a column on the left (0). */
  dateAlignType: Flag
  /** Whether "-" separates the parts of a heading with `titleAlign` 2. */
  delimiter: Flag
  showCity: Flag
  /** English degree line: "BSc, Physics" (0) or "BSc in Physics" (1). */
  eduStyleEn: Flag
  /** Alignment of the personal details: 0 centred, 1 left, 2 right. */
  composing: 0 | 1 | 2
  /** Labels of the personal details: 0 none, 1 text, 2 icons. */
  showName: 0 | 1 | 2
  /** Background picture of the page; 0 for none. */
  cvBgId: number
  /** Side of the background picture: 0 right, 1 left. */
  cvBgType: number
  /** Style of section titles: -1 the template's own, 0 underlined, 1 with a background, 2 with a block before them. */
  bigTitle: -1 | 0 | 1 | 2
  /** Colours of section titles, as positions in `titleColours`, starting at 1. Unused while `bigTitle` is -1. */
  fontColor: number
  /** Text colour of section titles while `bigTitle` is 1. */
  titleBackgroundFontColor: number
  /** Colour of the line, background or block of section titles. */
  titleLineColor: number
  /** No longer used, but some clients still send this field. */
  titleBackgroundColor: number
}

/** A section of a resume, shown or not. There can be several custom sections. */
export interface ResumeSection extends Stored {
  resumeId: number
  resumeModule: SectionKey
  customModuleName: string
  /** The position of the section among all sections, from 1. */
  sort: number
  /** One of `sectionStates` in `domain/resumes/sections.ts`. */
  delFlag: 1 | 0 | -1 | -2
  /** Computed: whether `delFlag` is `sectionStates.shown`. */
  isShow?: boolean
}

/** The fields that the entries of all sections share. */
interface AnyEntry extends Stored {
  resumeId: number
  sort: number
  /** 1 shown, 0 deleted or not filled in yet. */
  delFlag: Flag
  isShow?: boolean
  country?: string
  /** Name of the missing field that the resume check complains about. */
  ifAddBackground?: string
  /** 1 while the fields, apart from the text, still come from the sample that the entry was created from. */
  borrowed?: Flag
  /**
   * The text that the entry got from a sample. Cleared once the user's text contains none of the sample's sentences.
   */
  borrowedText?: string
  /** Id of the entry in another resume from which this entry was copied. */
  copyOf?: number
  /** Idempotency key from the client: repeated requests to create the entry don't add another one. */
  begun?: string
  /** The degree as samples and imported English resumes write it, such as BSc. */
  educationBackgroundEn?: string
  /** 1 to print a Chinese heading in one line instead of two. Only older entries have this field. */
  ifFold?: Flag
  /** The skills or certificates, if the entry is a group of them. */
  skillorcertInfoEntityList?: SkillEntry[]
}

/**
 * An entry of a section, with the `fields` that `domain/resumes/sections.ts` lists for it. `SectionEntry<'project'>`
 * has those of projects, `SectionEntry` those of all sections. The key '' is always undefined. It allows
 * `entry[sections[key].text]` for sections without a text field, where `text` is ''.
 */
export type SectionEntry<Key extends SectionKey = SectionKey> = AnyEntry & {
  [Field in EntryField<Key> | '']?: Field extends keyof CodeFields ? CodeFields[Field] : string
}

export interface SkillEntry extends Stored {
  /** The id of the group that contains this skill or certificate. */
  mainId: number
  name: string
  describe: string
  sort: number
  /** 1 while the skill is unchanged from the sample. */
  borrowed?: Flag
  /** Idempotency key from the client, as in `SectionEntry`. */
  begun?: string
}

/** A resume as it is stored. */
export interface ResumeRecord extends Stored, ResumeStyle {
  userId: number
  /** Public id, used in shared links. */
  desId: string
  resumeName: string
  lang: Lang
  /** The template from which the resume was created. */
  tmplId: number
  /** 0 general, 1 university template. */
  tmplCateg: Flag
  styleId: number
  /** 1 for the online resume, which is used for job applications. Each user has at most one online resume. */
  ifOnline: Flag
  /** 0: the user has deleted the resume, or it is a tutor's copy that lists don't show. */
  delFlag: Flag
  /** Score of the last check, 0 to 100. */
  ranking: number
  /** How complete the resume is, in percent. */
  score: number
  /** The expiry date of a membership, if the user then chose this resume as the one that stays editable. */
  keptAfter: string
  /** 1: the resume doesn't show the contact details, except to employers who get it with an application. */
  ifHideInfo: Flag
  schoolId: number
  universityTmplBg1: string
  universityTmplBg2: string
  schoolBadge: string
  universityMottoTitle: string
  universityMotto: string
  ifShowUniversityMotto: Flag
  /** 1 if the user has changed the school's pictures or motto by hand. */
  changeUniversityNotice: Flag
  /** Only set on a copy that a tutor revises for a buyer: the id of the paid service. */
  serviceItemId?: number
}

/** Scores for different aspects of a resume, 0 to 100. An aspect without any content has 0. */
export interface PartialScores {
  /** How complete the resume is. */
  integrityScore: number
  /** Quality of the descriptions. */
  expressionScore: number
  educationScore: number
  projectScore: number
  workScore: number
  /** Skills and certificates. */
  skillcertScore: number
}

/** A resume with its sections, in order, and their entries. */
export interface Resume extends ResumeRecord, Partial<PartialScores> {
  /** 0 while the resume is locked because the membership has expired. Only sent to the resume's owner. */
  ifUsable?: Flag
  /** Name of the school whose theme the resume uses, in the language of the resume. */
  universityName?: string
  sort: ResumeSection[]
  info: [{ [Key in SectionKey]: SectionEntry<Key>[] }]
}

/** Personal details of a resume. `domain/resumes/resumeCodes.ts` explains the codes. */
export type CvBasic = Stored & typeof emptyBasic & { resumeId: number }

/** A resume in a list. */
export interface ListedResume extends Pick<
  ResumeRecord,
  'id' | 'desId' | 'resumeName' | 'lang' | 'styleId' | 'themeColor' | 'tmplCateg' | 'ranking' | 'score' | 'gmtModify'
> {
  /** The name of the person in the resume, as users may also keep resumes of friends. */
  ownerName: string
  /** 0 while the resume is locked because the membership has expired. */
  ifUsable: Flag
  /** 1 if the resume has been published as a sample. */
  ifTmpl: Flag
  /** Whether the app suggests publishing the resume as a sample. */
  ifShowDaniuTip: boolean
}

/** A photo that a user has uploaded, available for all their resumes. */
export interface Photo extends Stored {
  userId: number
  headImg: string
}

/** A request to publish a resume as a sample. The `ifHide…` flags say which details the sample leaves out. */
export interface SampleApplication {
  /** Id of the resume. */
  id: number
  name: string
  industry: string
  job: string
  lang: Lang
  school: string
  /** The name of the purpose that the resume is for. */
  apply: string
  /** The code of the purpose that the resume is for. */
  applyId: number | ''
  ifHideEduInfo: Flag
  ifHideEduTime: Flag
  ifHideJobInfo: Flag
  ifHideJobTime: Flag
  ifHideProjectInfo: Flag
  ifHideHeadImgInfo: Flag
}

/** A submitted `SampleApplication`. A published sample never shows the name, phone number or email address. */
export interface OfferedResume extends Stored, Omit<SampleApplication, 'id' | 'apply' | 'applyId'> {
  userId: number
  resumeId: number
  apply: number
  status: 'submitted' | 'published' | 'refused'
  /** The sample as the staff published it. */
  sample?: Sample
}

/** A tag that a user has added, for example to a resume. */
export interface TagBusiness extends Stored { userId: number, businessId: number, useType: number, name: string }

/** A complete sample resume for one kind of applicant. */
export interface Sample {
  tmplId: number
  category: string
  lang: Lang
  /** The design in which the app shows the sample. */
  styleId: number
  /** The job for which the sample is written. It is in Chinese in English samples, too. */
  jobName: string
  /** The job's group, in Chinese. */
  jobClass: string
  /** The job's industry, in Chinese. */
  industry: string
  title: string
  intro: string
  /** Search terms for the sample, as the resume's owner entered them. */
  tags?: string[]
  /** A photo that the sample shows, but that isn't copied into new resumes. */
  photo?: string
  basic: Partial<typeof emptyBasic>
  sort: { resumeModule: SectionKey, customModuleName: string, delFlag: 0 | 1 }[]
  info: { [Key in SectionKey]?: Partial<SectionEntry<Key>>[] }
}
