import type { Lang, MallTemplate, Sample, StylePair, StyleTemplate, UniversityPair, UserJobInfo } from '@domain/records'
import type { Beginning } from '@domain/resumes/mall'
import type { School } from '@domain/tables/schools'
import type { Provides } from '..'
import type { Store } from '../../store'
import type { Mark } from '../community/marks'
import type { PublishedSamples } from './publishedSamples'
import type { Resumes } from './resumes'
import type { TemplatePictures } from './templatePictures'
import { findBeginning, inBothLanguages, isForMembers, isForStudents, lookId, withSample } from '@domain/resumes/mall'
import { lockedBy, templateOf, templates, templatesNamed } from '@domain/resumes/paper/templates'
import { dressOf, universityTemplates } from '@domain/resumes/paper/university'
import { samples } from '@domain/resumes/samples'
import { smallPicture, templatePicture } from '@domain/resumes/templatePicture'
import { findSchools } from '@domain/tables/schools'
import { Refusal } from '../../refusals'
import { Marks } from '../community/marks'
import { nearestSteps, stepsFrom } from '../jobs/match'
import { callsAJob, jobMeant } from '../professions/professions'

type Caller = { id: number } | undefined

const general = templates.filter(({ badge }) => !badge)
const forSchools = templates.filter(({ badge }) => badge)

const look = (styleId: number, lang: Lang, school?: School) => findBeginning(lookId(styleId, lang, school?.id))!

/** The words for which one looks, without those that stand in every name. Who has just left school has one name. */
const plain = (text: unknown) => String(text ?? '')
  .toLowerCase()
  .replace(/简历|模板|\s/g, '')
  .replace(/(?:应届)?毕业生/g, '应届生')
  .replace(/^(?:大专|专科)生?$/, '大专')

/** How far the job of a sample is from a kind of work: within a trade all are nearer than any other. */
function distanceFrom(wanted: string) {
  const steps = stepsFrom([wanted])
  const trade = jobMeant(wanted)?.nameOne
  return (jobName: string) => {
    const isSameTrade = !!trade && jobMeant(jobName)?.nameOne === trade
    return Math.min(steps(jobName), isSameTrade ? nearestSteps + 1 : Infinity)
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
  catalogue: ({ store, resumes, pictures, published }) => new Catalogue(store, resumes, pictures, published),
}

/** The templates that the mall offers, and what users make of them. */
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

  /** A template that is offered. */
  get(id: unknown): Beginning {
    const beginning = this.published.find(id)
    if (!beginning)
      throw new Refusal('模板不存在或已下架')
    return beginning
  }

  card(beginning: Beginning, user: Caller): MallTemplate {
    const { tmplId, lang, sample, styleId, school } = beginning
    const style = templateOf(styleId)!.name
    const previewImg = templatePicture(tmplId)
    const isSample = sample.tmplId === tmplId
    const { tmplIdCh, tmplIdEn } = inBothLanguages(beginning)
    return {
      tmplId,
      name: school ? `${school.name}简历模板` : isSample ? sample.title : style,
      jobName: sample.jobName,
      lang,
      styleId,
      ifStyle: school ? 2 : isSample ? 0 : 1,
      ifMember: isForMembers(beginning) ? 1 : 0,
      previewImg,
      previewImgCh: templatePicture(tmplIdCh || tmplId),
      previewImgEn: templatePicture(tmplIdEn || tmplId),
      shareCoverImg: previewImg,
      ...school && dressOf(school),
      tagTmplMall: [sample.category, ...sample.tags ?? [], style].map((name, index) => ({ id: index + 1, name })),
      useNum: this.resumes.records.count({ tmplId }),
      collectNum: this.collected.count(tmplId),
      likeNum: this.liked.count(tmplId),
      ifLike: this.liked.has(user, tmplId),
      ifCollection: this.collected.has(user, tmplId),
    }
  }

  /** A look in both languages. */
  pair(styleId: number, user: Caller, school?: School): StylePair {
    const [chinese, english] = ([0, 1] as const).map(lang => this.card(look(styleId, lang, school), user))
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

  /** A general look for the panel that styles a resume. */
  style(styleId: number, user: Caller): StyleTemplate {
    const template = templateOf(styleId)!
    const tmplIdCh = lookId(styleId)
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
    return general.map(({ styleId }) => this.pair(styleId, user))
  }

  /** All that a school can wear; without a school, the looks for a dress of one's own. */
  ofSchool(user: Caller, school?: School): UniversityPair[] {
    return universityTemplates(school).map(card => ({ ...card, ...this.pair(card.styleId, user, school) }))
  }

  /** One look for a school, not the same as its neighbours'. */
  oneOf(school: School, user: Caller): UniversityPair {
    const card = universityTemplates(school)[school.id % forSchools.length]
    return { ...card, ...this.pair(card.styleId, user, school) }
  }

  /** What a user has collected, without the samples that their owners have taken back. */
  collectedBy(user: { id: number }) {
    return this.collected.of(user).flatMap(id => this.published.find(id) ?? [])
  }

  /** What is offered for the words: samples, looks of that name, and the dresses of schools. */
  search(keyWord?: unknown): Beginning[] {
    const all = [...samples.map(({ tmplId }) => findBeginning(tmplId)!), ...this.published.all()]
    const word = plain(keyWord)
    if (!word)
      return all
    const fits = (...texts: unknown[]) => texts.some(text => plain(text).includes(word))
    const isJob = callsAJob(word)
    // A single character stands in the names of too many schools, and so does how far somebody has studied.
    const mayBeSchool = word.length > 1 && !['大专', '本科'].includes(word)
    const named = mayBeSchool ? findSchools(word).filter(({ name }) => !isJob || fits(name)).slice(0, 5) : []
    const isMeant = named.some(({ name }) => fits(name)) && !isJob ? () => false : this.forWork(word, all)
    const looks = templatesNamed(word).map(({ styleId }) => styleId)
    // Whoever names a job hardly wants all looks of each school with that word in its name.
    const looksOf = ({ id }: School) => isJob ? [forSchools[id % forSchools.length]] : forSchools
    return [
      ...all.filter(({ sample, styleId, lang }) =>
        isMeant(sample.jobName)
        || word === (lang ? '英文' : '中文')
        || looks.includes(styleId)
        || fits(
          sample.title,
          sample.jobName,
          sample.jobClass,
          sample.industry,
          sample.category,
          sample.intro,
          sample.basic.grade,
        ),
      ),
      ...looks.flatMap(styleId => [look(styleId, 0), look(styleId, 1)]),
      ...named.flatMap(school => looksOf(school).map(({ styleId }) => look(styleId, 0, school))),
    ]
  }

  /** A look comes with the sample nearest to the work that its user wants, by somebody in the like situation. */
  suited(beginning: Beginning, { preferenceJob = '', identityType }: Partial<UserJobInfo> = {}): Beginning {
    const [wanted] = preferenceJob.split(',')
    const isStudent = Number(identityType) === 1
    if (beginning.sample.tmplId === beginning.tmplId || !(wanted || Number(identityType) === 2))
      return beginning
    // Nobody who looks for work applies for a place to study.
    const forWork = samples.filter(({ lang, category }) => lang === beginning.lang && category !== '申请研究生')
    const distance = distanceFrom(wanted)
    // A student's resume is made otherwise than that of whoever works: a neighbouring job is nearer than that.
    const detour = (sample: Sample) => isForStudents(sample) === isStudent ? 0 : nearestSteps
    const [nearest] = forWork
      .map(sample => ({ sample, steps: distance(sample.jobName) + detour(sample) }))
      .filter(({ steps }) => steps < Infinity)
      .sort((a, b) => a.steps - b.steps)
    if (nearest)
      return withSample(beginning, nearest.sample)
    return forWork.includes(beginning.sample)
      ? beginning
      : withSample(beginning, forWork.find(({ category }) => category === (isStudent ? '学生求职' : '工作通用'))!)
  }

  /** Which jobs of samples a word means: those nearest to it, as few kinds of work have samples of their own. */
  private forWork(word: string, all: Beginning[]) {
    const distance = distanceFrom(word)
    const nearest = Math.min(...all.map(({ sample }) => distance(sample.jobName)))
    // Where the nearest is of a neighbouring trade, those of one's own are shown as well.
    const furthest = nearest === nearestSteps ? nearest + 1 : nearest
    return (jobName: string) => nearest < Infinity && distance(jobName) <= furthest
  }

  /** Draws what the first visitors look at, where that hasn't been done. */
  async drawPictures() {
    const paths = [
      ...samples.map(({ tmplId }) => templatePicture(tmplId)),
      ...this.styles(undefined).flatMap(({ previewImgCh, previewImgEn }) => [previewImgCh, previewImgEn]),
    ]
    for (const path of [...paths.map(smallPicture), ...paths]) await this.pictures.read(path)
  }
}
