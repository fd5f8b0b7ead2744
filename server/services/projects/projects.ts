/*
 * Keeps projects and their dated terms as two sets of records, linked by `projectId`, and answers
 * lookups, details and searches from them. Details, list entries and the check of a chosen term
 * all go through `openTerms`, which is given a callback that inserts a term, so reading a project
 * can also write to the store. Applicant counts and open terms are worked out at each call and not
 * saved with the project.
 */
import type { Draft, ListedProject, ProjectDetails, User, VeltoProjectInfo, VeltoProjectTerm } from '@domain/records'
import type { Provides } from '..'
import type { Records, Store } from '../../store'
import { isClosed, kindNames, placeOf } from '@domain/projects/kinds'
import { yuanInWords } from '@domain/projects/prices'
import { Refusal } from '../../refusals'
import { Marks } from '../community/marks'
import { searchEntries } from '../searchRanking'
import { openTerms, sorted } from './offers'

declare module '../../store' {
  interface Kinds {
    veltoProject: VeltoProjectInfo
    veltoProjectTerm: VeltoProjectTerm
  }
}

declare module '..' {
  interface Services { projects: Projects }
}

export const provides: Provides = { projects: ({ store }) => new Projects(store) }

/** Filters and sort order for a list of projects. */
export interface ProjectSearch {
  projectCategory?: number
  /**
   * Missing or 0 means that no order was chosen; `search` passes this on to the keyword search.
   */
  sortType?: number
  city?: string
  direction?: string
  organiser?: string
  keywords?: string
}

/** Projects that users apply for, and their terms. */
export class Projects {
  readonly records: Records<VeltoProjectInfo>
  readonly terms: Records<VeltoProjectTerm>
  readonly collected: Marks
  /** The number of applicants. `ProjectApplications` replaces this function with one that counts them. */
  countApplicants = (_projectId: number) => 0

  constructor(private store: Store) {
    this.records = store.records('veltoProject')
    this.terms = store.records('veltoProjectTerm')
    this.collected = new Marks(store, 'collected_project')
  }

  get(id: unknown) {
    const project = this.records.get(id)
    if (!project)
      throw new Refusal('项目不存在或已结束', 404)
    return project
  }

  /** A term of this project that users can still apply for. */
  openTerm(projectId: unknown, termId: unknown) {
    // Searching only this project's open terms also refuses a term of another project. An id sent
    // as text, such as "12", matches 12; text that is no number becomes NaN, which equals no id.
    const term = this.openTerms(this.get(projectId)).find(({ id }) => id === Number(termId))
    if (!term)
      throw new Refusal('这一期已经开始，请选择其他团期')
    return term
  }

  /** Terms that haven't begun, the next one first. */
  openTerms({ id: projectId, ifSample }: Pick<VeltoProjectInfo, 'id' | 'ifSample'>): VeltoProjectTerm[] {
    // A term added by the callback takes over the price of the `last` term it is given.
    return openTerms(this.terms.find({ projectId }, { by: 'gmtStart' }), ifSample, this.store.now(), (gmtStart, last) =>
      this.addTerm(projectId, gmtStart, last.price))
  }

  addTerm(projectId: number, gmtStart: string, price: number) {
    // The price in words is stored beside the number, and contracts print both, so code that
    // changes one must renew the other.
    return this.terms.insert({ projectId, gmtStart, price, priceZh: yuanInWords(price) })
  }

  add(project: Draft<VeltoProjectInfo>) {
    return this.records.insert(project)
  }

  withDetails(project: VeltoProjectInfo, user?: User): ProjectDetails {
    return {
      ...project,
      applyNum: this.countApplicants(project.id),
      ifCollect: this.collected.has(user, project.id),
      veltoProjectTermList: this.openTerms(project),
    }
  }

  /**
   * Direction and organiser become the category list, without empty ones. With no open term,
   * `gmtStart` is '' and `price` is 0, which is also the price of a free project, so only the date
   * tells them apart.
   */
  listed = ({ details: _, direction, ...project }: VeltoProjectInfo): ListedProject => {
    const [next] = this.openTerms(project)
    const jobHuntingCollegeCategoryList = [direction, project.organiser].filter(Boolean).map(name => ({ name }))
    return { ...project, jobHuntingCollegeCategoryList, applyNum: this.countApplicants(project.id), gmtStart: next?.gmtStart ?? '', price: next?.price ?? 0 }
  }

  /** The projects that match a search, in its sort order. */
  search({ projectCategory, sortType, city, direction, organiser, keywords = '' }: ProjectSearch) {
    // Compared with undefined because 0 would be a category to filter by, whereas empty text in
    // the other filters means no filter.
    const fitting = this.records
      .find(projectCategory === undefined ? {} : { projectCategory })
      .filter(project =>
        (!city || placeOf(project) === city)
        && (!direction || project.direction === direction)
        && (!organiser || project.organiser === organiser))
    // `listed` only supplies the values to sort by. The sorted entries must still be full records,
    // because the keyword search below reads `details`, which `listed` drops.
    const projects = sorted(fitting, sortType, (project) => {
      const listed = this.listed(project)
      return { ...listed, taken: listed.applyNum, isClosed: isClosed(listed) }
    })
    return searchEntries(keywords, projects, ({ projectCategory, projectName, details, ...project }) => [
      projectName,
      [kindNames[projectCategory], project.projectTags, project.organiser, project.direction, project.location, details.introduction].join(' '),
    ], !!sortType)
  }
}
