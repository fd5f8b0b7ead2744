import type { AppliedProject, EducationEntry, EnglishEntry, ProjectApplication, ProjectState, ShownAppliedProject } from '@domain/projects/applications'
import type { Provides } from '..'
import type { Records, Store } from '../../store'
import type { Projects } from './projects'
import { addDays, formatDate, formatLongDate, parseLongDate } from '@domain/dates'
import { projectStates } from '@domain/projects/applications'
import { own, Refusal } from '../../refusals'

declare module '../../store' {
  interface Kinds {
    projectApplication: ProjectApplication
    appliedProject: AppliedProject
    projectApplyEdu: EducationEntry
    projectApplyEng: EnglishEntry
  }
}

declare module '..' {
  interface Services { projectApplications: ProjectApplications }
}

export const provides: Provides = { projectApplications: ({ store, projects }) => new ProjectApplications(store, projects) }

/** Who has applied for which projects, and what has come of it. */
export class ProjectApplications {
  readonly records: Records<ProjectApplication>
  readonly applied: Records<AppliedProject>
  readonly education: Records<EducationEntry>
  readonly english: Records<EnglishEntry>
  /** Opens the workspace of somebody who has just been admitted, in the same transaction. */
  openWorkspace?: (applied: AppliedProject) => void

  constructor(private store: Store, private projects: Projects) {
    this.records = store.records('projectApplication')
    this.applied = store.records('appliedProject')
    this.education = store.records('projectApplyEdu')
    this.english = store.records('projectApplyEng')
    projects.applied = projectId => this.applied.find({ projectId }).filter(({ state }) => state !== projectStates.chosen).length
  }

  /** The user's own one with this number. */
  get(applyNo: unknown, { id: userId }: { id: number }) {
    return own(this.records.first({ applyNo, userId }), { id: userId })
  }

  /** Its projects, in the order in which they were chosen. */
  projectsOf({ id: applicationId }: ProjectApplication) {
    return this.applied.find({ applicationId })
  }

  /** A project that this user takes part in, with the application that led there; whoever isn't admitted is refused. */
  admission(appliedId: unknown, user: { id: number }) {
    const applied = own(this.applied.get(appliedId), user)
    if (applied.state !== projectStates.admitted)
      throw new Refusal('您还没有被这个项目录取')
    return { applied: this.shown(applied), application: this.records.get(applied.applicationId)! }
  }

  shown = (applied: AppliedProject): ShownAppliedProject => {
    const { projectName, projectCoverImg, projectDays } = this.projects.get(applied.projectId)
    const gmtStart = this.projects.terms.get(applied.termId)?.gmtStart ?? ''
    const gmtEnd = gmtStart && formatDate(addDays(new Date(parseLongDate(gmtStart)), projectDays - 1))
    return { ...applied, projectName, projectCoverImg, gmtStart, gmtEnd }
  }

  /** Notes what has come of a project. The first decision shows its application project by project. */
  move({ id, applicationId, steps }: AppliedProject, state: ProjectState, noPassReason = '') {
    const moved = this.applied.update(id, { state, steps: [...steps, { state, noPassReason, gmtCreate: formatLongDate(this.store.now()) }] })
    if (state !== projectStates.submitted)
      this.records.update(applicationId, { state: 2 })
    if (state !== projectStates.admitted || !this.openWorkspace)
      return moved
    this.openWorkspace(moved)
    return this.applied.update(id, { pushState: 1 })
  }
}
