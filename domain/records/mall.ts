import type { Flag, Stored } from '.'
import type { UniversityTemplate } from '../resumes/paper/university'
import type { Lang, Resume } from './resumes'

/** A template of the mall: a whole sample resume in a look of its own. */
export interface MallTemplate {
  tmplId: number
  name: string
  /** The job for which the sample is written. */
  jobName: string
  lang: Lang
  styleId: number
  /** 1 a general template, 2 one in a school's dress. */
  ifStyle: 1 | 2
  ifMember: Flag
  previewImg: string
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
export type TemplateSample = Resume & MallTemplate & { intro: string, tmplIdCh: number, tmplIdEn: number }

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
