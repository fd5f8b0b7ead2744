import type { LockedSettings } from '../resumes/paper/templates'
import type { Bilingual } from '../resumes/sections'
import type { Flag } from './people'
import type { Lang, Resume, ResumeRecord } from './resumes'
import type { Stored } from './stored'

/** A template in the template store: a sample resume in a certain design. */
export interface MallTemplate {
  tmplId: number
  name: string
  /** The job for which the sample is written. */
  jobName: string
  lang: Lang
  styleId: number
  /** Why users choose the template. 0: for its text, 1: for its design, 2: for its school theme. */
  ifStyle: 0 | 1 | 2
  /** 1: only members can create resumes from this template, and download resumes with its design. */
  ifMember: Flag
  previewImg: string
  previewImgCh: string
  previewImgEn: string
  /** Only set for templates with a school theme. */
  schoolBadge?: string
  universityTmplBg1?: string
  universityTmplBg2?: string
  shareCoverImg: string
  tagTmplMall: { id: number, name: string }[]
  useNum: number
  collectNum: number
  likeNum: number
  ifLike: boolean
  ifCollection: boolean
}

/** A template with its sample resume. */
export type TemplateSample = Resume & MallTemplate & {
  intro: string
  ifCh: boolean
  /** The id of the template's Chinese version; 0 if there is none. */
  tmplIdCh: number
  /** The id of the template's English version; 0 if there is none. */
  tmplIdEn: number
}

/**
 * A design with its Chinese and English versions, for carousels. `ifCh`: whether the carousel shows the Chinese
 * version.
 */
export interface StylePair {
  tmplId: number
  tmplIdEn: number
  name: string
  styleId: number
  /** 1: only members can download resumes with this design. */
  ifMember: Flag
  ifCh: boolean
  previewImg: string
  previewImgCh: string
  previewImgEn: string
  useNum: number
  useNumEn: number
  collectNum: number
  ifLike: boolean
  ifLikeEn: boolean
  ifCollection: boolean
  ifCollectionEn: boolean
}

/** A general design, without a school theme, that can be applied to an existing resume. */
export interface StyleTemplate extends LockedSettings {
  id: number
  name: string
  /** The id of the design's Chinese version. Users' collections store this id. */
  tmplIdCh: number
  previewImg: string
  /** Category codes, one digit each, such as "23". Templates with the digit 1 are for members only. */
  styleClass: string
  ifCollection: boolean
}

/** A design with a school theme, in both languages. */
export type UniversityPair = StylePair & UniversityTemplate

/** A school theme that a user has created. Its `id` is secret. */
export interface CustomTheme {
  id: string
  schoolName: string
  universityMotto: string
  universityTmplBg1: string
  universityTmplBg2: string
}

export type StoredTheme = Stored & Omit<CustomTheme, 'id'> & { userId: number, key: string }

export interface Region {
  region: string
  num: number
  schoolInfoProvinceList: {
    province: string
    schoolInfoList: { id: number, schoolName: string, ifChoose: boolean }[]
  }[]
}

/** A school theme: the pictures, badge and motto of a school, as settings of a resume. */
export type SchoolTheme = Pick<ResumeRecord, 'schoolBadge' | 'universityTmplBg1' | 'universityTmplBg2' | 'universityMotto' | 'universityMottoTitle'> & {
  /** Name of the school in Chinese and in English. */
  universityNames: Bilingual
}

/** A university template with the theme of a school, or with a user's own theme if `schoolId` is 0. */
export interface UniversityTemplate extends SchoolTheme {
  /** The id of the template's Chinese version. Users' collections store this id. */
  tmplIdCh: number
  styleId: number
  name: string
  schoolId: number
}

/** A template that the user has collected: a general design (`ifStyle` 1) or one with a school theme (2). */
export interface CollectedTemplate {
  ifStyle: 1 | 2
  tmplIdCh: number
  styleId: number
  tmplStyleInfo?: StyleTemplate
  universityTmplInfo?: UniversityTemplate
}
