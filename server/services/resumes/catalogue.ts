import type { Lang, MallTemplate, Sample, StylePair, StyleTemplate, UniversityPair, UserJobInfo } from '@domain/records'
import type { ResumeTemplate } from '@domain/resumes/mall'
import type { School } from '@domain/tables/schools'
import type { Provides } from '..'
import type { Store } from '../../store'
import type { Mark } from '../community/marks'
import type { PublishedSamples } from './publishedSamples'
import type { Resumes } from './resumes'
import type { TemplatePictures } from './templatePictures'
import { identityTypes } from '@domain/people/identityTypes'
import { findResumeTemplate, inBothLanguages, isForMembers, isForStudents, templateId, withSample } from '@domain/resumes/mall'
import { lockedBy, searchTemplates, templateOf, templates } from '@domain/resumes/paper/templates'
import { themeOf, universityTemplates } from '@domain/resumes/paper/university'
import { samples } from '@domain/resumes/samples'
import { templateKinds } from '@domain/resumes/templateKinds'
import { smallPicture, templatePicture } from '@domain/resumes/templatePicture'
import { findSchools } from '@domain/tables/schools'
import { Refusal } from '../../refusals'
import { Marks } from '../community/marks'
import { maxRelatedSteps, stepsFrom } from '../jobs/match'
import { isJobName, jobMeant } from '../professions/jobsMeant'

type Caller = { id: number } | undefined

const generalTemplates = templates.filter(({ badge }) => !badge)
const schoolTemplates = templates.filter(({ badge }) => badge)

const templateFor = (styleId: number, lang: Lang, school?: School) =>
  findResumeTemplate(templateId(styleId, lang, school?.id))!

/** Normalizes search words: drops 简历 and 模板, which fit every template, and unites synonyms such as 应届毕业生 and 应届生. */
const normalized = (text: unknown) => String(text ?? '')
  .toLowerCase()
  .replace(/简历|模板|\s/g, '')
  .replace(/(?:应届)?毕业生/g, '应届生')
  .replace(/^(?:大专|专科)生?$/, '大专')

/**
 * Returns a function that measures how far a job is from the wanted one. The distance of jobs of the same trade is at
 * most `maxRelatedSteps + 1`.
 */
function distanceTo(wanted: string) {
  const steps = stepsFrom([wanted])
  const trade = jobMeant(wanted)?.nameOne
  return (jobName: string) => {
    const isSameTrade = !!trade && jobMeant(jobName)?.nameOne === trade
    return Math.min(steps(jobName), isSameTrade ? maxRelatedSteps + 1 : Infinity)
  }
}

declare module '../../store' {
  interface Kinds {
    likedTemplate: Mark
    collectedTemplate: Mark
  }
}

declare module '..' {
  interface Services { catalogue: Catalogue }
}

export const provides: Provides = {
  catalogue: ({ store, resumes, templatePictures, publishedSamples }) =>
    new Catalogue(store, resumes, templatePictures, publishedSamples),
}

/** The templates on offer, with users' likes and collections. */
export class Catalogue {
  readonly liked: Marks
  readonly collected: Marks

  constructor(
    store: Store,
    private resumes: Resumes,
    private pictures: TemplatePictures,
    readonly published: PublishedSamples,
  ) {
    this.liked = new Marks(store, 'likedTemplate', 'tmplResumeId')
    this.collected = new Marks(store, 'collectedTemplate', 'tmplResumeId')
  }

  /** Returns a template that is on offer, or throws. */
  get(id: unknown): ResumeTemplate {
    const template = this.published.find(id)
    if (!template)
      throw new Refusal('模板不存在或已下架')
    return template
  }

  card(template: ResumeTemplate, user: Caller): MallTemplate {
    const { tmplId, lang, sample, styleId, school } = template
    const style = templateOf(styleId)!.name
    const previewImg = templatePicture(tmplId)
    const isSample = sample.tmplId === tmplId
    const { tmplIdCh, tmplIdEn } = inBothLanguages(template)
    return {
      tmplId,
      name: school ? `${school.name}简历模板` : isSample ? sample.title : style,
      jobName: sample.jobName,
      lang,
      styleId,
      ifStyle: templateKinds[school ? 'university' : isSample ? 'content' : 'design'],
      ifMember: isForMembers(template) ? 1 : 0,
      previewImg,
      previewImgCh: templatePicture(tmplIdCh || tmplId),
      previewImgEn: templatePicture(tmplIdEn || tmplId),
      shareCoverImg: previewImg,
      ...school && themeOf(school),
      tagTmplMall: [sample.category, ...sample.tags ?? [], style].map((name, index) => ({ id: index + 1, name })),
      useNum: this.resumes.records.count({ tmplId }),
      collectNum: this.collected.count(tmplId),
      likeNum: this.liked.count(tmplId),
      ifLike: this.liked.has(user, tmplId),
      ifCollection: this.collected.has(user, tmplId),
    }
  }

  /** The Chinese and the English version of a template, shown as one list item. */
  pair(styleId: number, user: Caller, school?: School): StylePair {
    const [chinese, english] = ([0, 1] as const).map(lang => this.card(templateFor(styleId, lang, school), user))
    const { tmplId, name, ifMember, previewImg, useNum, ifLike, ifCollection } = chinese
    return {
      ...{ tmplId, name, styleId, ifMember, previewImg, useNum, ifLike, ifCollection },
      ifCh: true,
      previewImgCh: previewImg,
      tmplIdEn: english.tmplId,
      previewImgEn: english.previewImg,
      useNumEn: english.useNum,
      ifLikeEn: english.ifLike,
      ifCollectionEn: english.ifCollection,
      collectNum: chinese.collectNum + english.collectNum,
    }
  }

  /** A template for the panel that changes the style of a resume. */
  style(styleId: number, user: Caller): StyleTemplate {
    const template = templateOf(styleId)!
    const tmplIdCh = templateId(styleId)
    return {
      id: styleId,
      name: template.name,
      tmplIdCh,
      previewImg: templatePicture(tmplIdCh),
      styleClass: template.styleClass,
      ifCollection: this.collected.has(user, tmplIdCh),
      ...lockedBy(template),
    }
  }

  styles(user: Caller) {
    return generalTemplates.map(({ styleId }) => this.pair(styleId, user))
  }

  /**
   * All university templates with the badge of a school. Without a school, they have no badge, and users add their own.
   */
  schoolTemplates(user: Caller, school?: School): UniversityPair[] {
    return universityTemplates(school).map(card => ({ ...card, ...this.pair(card.styleId, user, school) }))
  }

  /** One university template with a school's badge. Schools that are neighbours in a list get different designs. */
  schoolTemplate(school: School, user: Caller): UniversityPair {
    const card = universityTemplates(school)[school.id % schoolTemplates.length]
    return { ...card, ...this.pair(card.styleId, user, school) }
  }

  /** The templates that a user has collected, without those that are no longer on offer. */
  collectedBy(user: { id: number }) {
    return this.collected.of(user).flatMap(id => this.published.find(id) ?? [])
  }

  /** Finds samples, templates by name, and university templates. Without words, it returns all samples. */
  search(keyWord?: unknown): ResumeTemplate[] {
    const allTemplates = [...samples.map(({ tmplId }) => findResumeTemplate(tmplId)!), ...this.published.all()]
    const word = normalized(keyWord)
    if (!word)
      return allTemplates
    const matches = (...texts: unknown[]) => texts.some(text => normalized(text).includes(word))
    const isJob = isJobName(word)
    // These words are in too many school names to mean one school.
    const mayBeSchool = word.length > 1 && !['大专', '本科'].includes(word)
    const schools = mayBeSchool ? findSchools(word).filter(({ name }) => !isJob || matches(name)).slice(0, 5) : []
    const isSchool = schools.some(({ name }) => matches(name)) && !isJob
    const isWantedJob = isSchool ? () => false : this.nearestJobs(word, allTemplates)
    const styleIds = searchTemplates(word).map(({ styleId }) => styleId)
    // If the user searches for a job, each school whose name contains that job appears with only one template.
    const templatesOf = ({ id }: School) => isJob ? [schoolTemplates[id % schoolTemplates.length]] : schoolTemplates
    return [
      ...allTemplates.filter(({ sample, styleId, lang }) =>
        isWantedJob(sample.jobName)
        || word === (lang ? '英文' : '中文')
        || styleIds.includes(styleId)
        || matches(
          sample.title,
          sample.jobName,
          sample.jobClass,
          sample.industry,
          sample.category,
          sample.intro,
          sample.basic.grade,
        ),
      ),
      ...styleIds.flatMap(styleId => [templateFor(styleId, 0), templateFor(styleId, 1)]),
      ...schools.flatMap(school => templatesOf(school).map(({ styleId }) => templateFor(styleId, 0, school))),
    ]
  }

  /** Fills a template with the sample that is nearest to the user's wanted job and situation (student or not). */
  withBestSample(template: ResumeTemplate, { preferenceJob = '', identityType }: Partial<UserJobInfo> = {}): ResumeTemplate {
    const [wanted] = preferenceJob.split(',')
    const isStudent = Number(identityType) === identityTypes.student
    if (template.sample.tmplId === template.tmplId || !(wanted || Number(identityType) === identityTypes.employed))
      return template
    // Samples for university applications don't suit people who look for work.
    const forWork = samples.filter(({ lang, category }) => lang === template.lang && category !== '申请研究生')
    const distance = distanceTo(wanted)
    // Whether a sample is for students or not matters more than how near its job is.
    const penalty = (sample: Sample) => isForStudents(sample) === isStudent ? 0 : maxRelatedSteps
    const [nearest] = forWork
      .map(sample => ({ sample, steps: distance(sample.jobName) + penalty(sample) }))
      .filter(({ steps }) => steps < Infinity)
      .sort((a, b) => a.steps - b.steps)
    if (nearest)
      return withSample(template, nearest.sample)
    return forWork.includes(template.sample)
      ? template
      : withSample(template, forWork.find(({ category }) => category === (isStudent ? '学生求职' : '工作通用'))!)
  }

  /**
   * Returns a function that tells whether a sample's job is among those nearest to the job in the search field. Few
   * jobs have a sample of their own.
   */
  private nearestJobs(word: string, allTemplates: ResumeTemplate[]) {
    const distance = distanceTo(word)
    const nearest = Math.min(...allTemplates.map(({ sample }) => distance(sample.jobName)))
    // If even the nearest job is only distantly related, all jobs of the same trade count, too.
    const furthest = nearest === maxRelatedSteps ? nearest + 1 : nearest
    return (jobName: string) => nearest < Infinity && distance(jobName) <= furthest
  }

  /** Renders the previews that visitors see first, unless they exist already. */
  async drawPictures() {
    const paths = [
      ...samples.map(({ tmplId }) => templatePicture(tmplId)),
      ...this.styles(undefined).flatMap(({ previewImgCh, previewImgEn }) => [previewImgCh, previewImgEn]),
    ]
    for (const path of [...paths.map(smallPicture), ...paths]) await this.pictures.read(path)
  }
}
