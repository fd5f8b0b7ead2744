import type { LockedSettings } from '../resumes/paper/templates'
import type { Bilingual } from '../resumes/sections'
import type { Flag } from './people'
import type { Lang, Resume, ResumeRecord } from './resumes'
import type { Stored } from './stored'

/** A template of the mall: a whole sample resume in a look of its own. */
export interface MallTemplate {
  tmplId: number
  name: string
  /** The job for which the sample is written. */
  jobName: string
  lang: Lang
  styleId: number
  /** 0 a sample that is looked for by its text, 1 a general look, 2 one in a school's dress. */
  ifStyle: 0 | 1 | 2
  ifMember: Flag
  previewImg: string
  previewImgCh: string
  previewImgEn: string
  /** In a school's dress. */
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

/**
 * A template with the resume that is written in it, and the ids under which it is offered in Chinese and in English.
 */
export type TemplateSample = Resume & MallTemplate & {
  intro: string
  ifCh: boolean
  /** 0 where it isn't there in that language. */
  tmplIdCh: number
  tmplIdEn: number
}

/** A look in both languages, as carousels show it. `ifCh` says which of them is seen. */
export interface StylePair {
  tmplId: number
  tmplIdEn: number
  name: string
  styleId: number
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

/** A general look, as panels for the style of a resume show it. */
export interface StyleTemplate extends LockedSettings {
  id: number
  name: string
  /** In Chinese, under which it is collected. */
  tmplIdCh: number
  previewImg: string
  /** Codes of its categories, one digit each. One with a 1 among them is for members. */
  styleClass: string
  ifCollection: boolean
}

/** The same in the dress of a school. */
export type UniversityPair = StylePair & UniversityTemplate

/** A dress that a user has made for a school of their own. Its `id` is known to nobody else. */
export interface UniversityDress {
  id: string
  schoolName: string
  universityMotto: string
  universityTmplBg1: string
  universityTmplBg2: string
}

export type StoredDress = Stored & Omit<UniversityDress, 'id'> & { userId: number, key: string }

export interface Region {
  region: string
  num: number
  schoolInfoProvinceList: {
    province: string
    schoolInfoList: { id: number, schoolName: string, ifChoose: boolean }[]
  }[]
}

/** The colours and the badge of a school, as a resume wears them. */
export type Dress = Pick<ResumeRecord, 'schoolBadge' | 'universityTmplBg1' | 'universityTmplBg2' | 'universityMotto' | 'universityMottoTitle'> & {
  /** In Chinese and in English. */
  universityNames: Bilingual
}

/** A university template in a school's dress; or, without a school, in one that its owner has made. */
export interface UniversityTemplate extends Dress {
  /** Under which it is collected. */
  tmplIdCh: number
  styleId: number
  name: string
  schoolId: number
}

/** An entry of a user's collection: a general template (1) or one in a school's dress (2). */
export interface CollectedTemplate {
  ifStyle: 1 | 2
  tmplIdCh: number
  styleId: number
  tmplStyleInfo?: StyleTemplate
  universityTmplInfo?: UniversityTemplate
}
