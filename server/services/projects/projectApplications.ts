import type {
  Applicant,
  AppliedProject,
  ChosenProject,
  EducationEntry,
  EnglishEntry,
  OpenProject,
  ProjectApplication,
  ProjectState,
  ShownAppliedProject,
} from '@domain/projects/projectApplications'
import type { Flag, User, VeltoProjectInfo } from '@domain/records'
import type { Provides, Services } from '..'
import type { Records } from '../../store'
import { formatDate, formatLongDate } from '@domain/dates'
import { firstError } from '@domain/forms'
import { applicationSteps } from '@domain/projects/projectApplicationForms'
import {
  blankApplicant,
  canBeChanged,
  lastDay,
  maxProjects,
  projectApplicationStates,
  projectStates,
  projectsToHandIn,
  tooManyProjects,
} from '@domain/projects/projectApplications'
import { resumeTitle } from '@domain/resumes/fileName'
import { malformed, Refusal, refuseIf, requireOwn } from '../../refusals'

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

export const provides: Provides = {
  projectApplications: services => new ProjectApplications(services),
}

const blankApplication = {
  ...blankApplicant,
  state: projectApplicationStates.open,
  lastStep: 0,
  gmtSubmit: '',
  resumeName: '',
  attachedCvDate: '',
  attachedCvUrl: '',
} as const

/** The fields that a new application copies from the user's last one. */
const copiedFields = [
  'userName',
  'firstName',
  'lastName',
  'sex',
  'idCard',
  'birthTime',
  'phone',
  'email',
  'wechat',
  'address',
  'headImg',
  'emergencyContact',
  'emergencyContactRelation',
  'emergencyContactPhone',
  'schoolName',
] as const

/** When a user closes their account, these fields are kept in case their fee must be refunded. */
const contactFields = ['userName', 'phone', 'email'] as const
/** The fields that the staff need to look after a participant. */
const careFields = ['ifDrugAllergy', 'emergencyContact', 'emergencyContactRelation', 'emergencyContactPhone'] as const

/** The names in the contract. If they change, the guardian must sign again. */
const contractFields = ['userName', 'emergencyContact'] as const

const handedInStates = Object.values(projectStates).filter(state => state !== projectStates.chosen)

interface Choice { id: number, termId: number }

/** Applications for projects, and the decisions on them. */
export class ProjectApplications {
  readonly records: Records<ProjectApplication>
  readonly applied: Records<AppliedProject>
  readonly education: Records<EducationEntry>
  readonly english: Records<EnglishEntry>
  /** Opens the workspace of a user who was just admitted, in the same transaction. Set by `Workspaces`. */
  openWorkspace?: (applied: AppliedProject) => void
  /** Takes back what the project included when its fee is refunded. Set by `Workspaces`. */
  closeWorkspace?: (applied: AppliedProject) => void

  constructor(private services: Pick<Services, 'files' | 'projects' | 'resumes' | 'store'>) {
    const { store, projects } = services
    this.records = store.records('projectApplication')
    this.applied = store.records('appliedProject')
    this.education = store.records('projectApplyEdu')
    this.english = store.records('projectApplyEng')
    projects.countApplicants = projectId => this.applied.count({ projectId, state: handedInStates })
  }

  /** The user's application with this number. */
  get(applyNo: string, { id: userId }: { id: number }) {
    return requireOwn(this.records.first({ applyNo, userId }), { id: userId })
  }

  /** The application for its form, which must know if the chosen resume was deleted. */
  forForm(application: ProjectApplication): ProjectApplication {
    const { cvId } = application
    return cvId && !this.services.resumes.records.get(cvId)?.delFlag ? { ...application, goneCvId: cvId } : application
  }

  /** The user's application with this id, if it can still be changed. */
  getEditable(id: unknown, user: { id: number }) {
    return this.requireEditable(requireOwn(this.records.get(id), user))
  }

  requireEditable(application: ProjectApplication) {
    if (!canBeChanged(application, this.projectsOf(application)))
      throw new Refusal(application.state === projectApplicationStates.submitted ? '申请已经提交，正在审核' : '申请已经处理完，不能再修改')
    return application
  }

  /** The application's projects, in the order in which they were chosen. */
  projectsOf({ id: applicationId }: Pick<ProjectApplication, 'id'>) {
    return this.applied.find({ applicationId })
  }

  /** Applications of the same person for the same term. Both parents may have applied, each with their own account. */
  sameApplicant({ termId }: AppliedProject, idCard: string, by: { userId?: number } = {}) {
    const same = [idCard, idCard.toUpperCase(), idCard.toLowerCase()]
    const applicationId = idCard ? this.records.find({ ...by, idCard: same }).map(({ id }) => id) : []
    const state = [projectStates.submitted, projectStates.accepted, projectStates.admitted]
    return this.applied.find({ applicationId, termId, state })
  }

  /** A project that the user was admitted to, and its application. Throws if they weren't admitted. */
  admission(appliedId: unknown, user: { id: number }) {
    const applied = requireOwn(this.applied.get(appliedId), user)
    if (applied.state === projectStates.refunded)
      throw new Refusal('项目费已退还，您不再参加这个项目')
    if (applied.state !== projectStates.admitted)
      throw new Refusal('您还没有被这个项目录取')
    return { applied: this.shown(applied), application: this.records.get(applied.applicationId)! }
  }

  shown = (applied: AppliedProject): ShownAppliedProject => {
    const { projectName, projectCoverImg, projectDays } = this.services.projects.get(applied.projectId)
    const gmtStart = this.services.projects.terms.get(applied.termId)?.gmtStart ?? ''
    return { ...applied, projectName, projectCoverImg, gmtStart, gmtEnd: lastDay(gmtStart, projectDays) }
  }

  withOpenTerms = ({ details: _, ...project }: VeltoProjectInfo): OpenProject => ({
    ...project,
    veltoProjectTermList: this.services.projects.openTerms(project),
  })

  /**
   * A project that the applicant has chosen, for the application form. If its term has begun, `termId` is 0 and the
   * applicant must choose another term.
   */
  chosen = ({ projectId, termId, state, steps }: AppliedProject): ChosenProject => {
    const project = this.withOpenTerms(this.services.projects.get(projectId))
    return {
      ...project,
      state,
      noPassReason: steps.at(-1)?.noPassReason ?? '',
      termId: project.veltoProjectTermList.some(({ id }) => id === termId) ? termId : 0,
    }
  }

  /** Saves the choice of projects. Creates the application if there is none with this id or number yet. */
  choose(
    user: User,
    {
      id,
      applyNo,
      projectCrowd,
      shareUserId,
      lastStep,
      choices,
    }: { id: number, applyNo: string, projectCrowd: Flag, shareUserId: number, lastStep?: number, choices?: Choice[] },
  ) {
    const existing = id ? requireOwn(this.records.get(id), user) : this.records.first({ applyNo, userId: user.id })
    const application = existing
      ? this.requireEditable(existing)
      : this.begin(user, { applyNo: this.freeNumber(applyNo), projectCrowd, shareUserId })
    this.chooseProjects(application, choices)
    return lastStep
      ? this.records.update(application.id, { lastStep: this.requireComplete(application, 1) })
      : application
  }

  /** Creates an application, filled with the data of the user's last one. */
  private begin(
    user: User,
    fields: Pick<ProjectApplication, 'applyNo' | 'projectCrowd' | 'shareUserId'>,
  ): ProjectApplication {
    const { id: userId } = user
    const { projectCrowd } = fields
    const last = this.records.first({ userId, projectCrowd }, { latestFirst: true })
    const previous = Object.fromEntries(copiedFields.map(field => [field, last?.[field] ?? '']))
    const application = this.records.insert({
      ...blankApplication,
      ...(last ? previous : this.accountData(user, projectCrowd)),
      ...fields,
      userId,
    })
    for (const entries of [this.education, this.english]) {
      for (const { id: _, ...entry } of last ? entries.find({ applicationId: last.id }, { by: 'place' }) : [])
        entries.insert({ ...entry, applicationId: application.id } as never)
    }
    return application
  }

  /**
   * The account's data for a first application. A pupil's account may belong to a parent: then only the contact details
   * are used.
   */
  private accountData(user: User, projectCrowd: Flag): Partial<Applicant> {
    const { userName, tel: phone, email, onlineCvId, gender } = user
    if (projectCrowd)
      return { phone, email }
    const basic = onlineCvId ? this.services.resumes.basic(onlineCvId) : undefined
    return {
      userName: userName || basic?.name || '',
      phone,
      email: email || basic?.email || '',
      wechat: basic?.wechat ?? '',
      sex: { 1: '男', 2: '女' }[Number(gender || basic?.gender)] ?? '',
    }
  }

  /** Two devices can generate the same number at the same time. The later application gets the next free number. */
  private freeNumber(applyNo: string): string {
    if (!/^\d{8,20}$/.test(applyNo))
      malformed()
    return this.records.count({ applyNo }) ? this.freeNumber(String(BigInt(applyNo) + 1n)) : applyNo
  }

  private termsOf(application: ProjectApplication) {
    return projectsToHandIn(application, this.projectsOf(application)).map(({ termId }) => termId)
  }

  /** Saves the chosen projects. The guardian's signature is only valid for the terms that they signed for. */
  chooseProjects(application: ProjectApplication, choices?: Choice[]) {
    if (!choices)
      return
    const before = this.termsOf(application)
    if (application.state)
      this.chooseAgain(application, choices)
    else
      this.chooseFreely(application, choices)
    const chosen = this.termsOf(application)
    if (application.signUrl && (chosen.length !== before.length || chosen.some(termId => !before.includes(termId))))
      this.records.update(application.id, { signUrl: '' })
  }

  private chooseFreely(application: ProjectApplication, choices: Choice[]) {
    if (choices.length > maxProjects)
      throw new Refusal(tooManyProjects)
    const before = this.projectsOf(application)
    this.applied.remove({
      id: before.filter(({ projectId }) => !choices.some(({ id }) => id === projectId)).map(({ id }) => id),
    })
    for (const { id: projectId, termId } of choices) {
      if (this.services.projects.get(projectId).projectCrowd !== application.projectCrowd) {
        throw new Refusal(
          application.projectCrowd
            ? '这张申请表只用于中小学生的项目'
            : '中小学生的项目有自己的申请表，请从项目页面进入',
        )
      }
      const term = termId ? this.services.projects.openTerm(projectId, termId).id : 0
      const { id: applicationId, userId, applyNo } = application
      this.applied.put(
        { applicationId, projectId },
        { termId: term },
        { userId, applyNo, termId: term, state: projectStates.chosen, fee: 0, ifPaid: 0, pushState: 0, steps: [] },
      )
    }
  }

  /** Refused projects can be applied for again at another term. Other projects need a new application. */
  private chooseAgain(application: ProjectApplication, choices: Choice[]) {
    for (const { id, termId } of choices) {
      const refused = this.projectsOf(application).find(
        ({ projectId, state }) => projectId === id && state === projectStates.refused,
      )
      if (refused && termId)
        this.applied.update(refused.id, { termId: this.services.projects.openTerm(id, termId).id })
    }
  }

  /** Saves what was entered. `lastStep` marks that step as completed, so its fields are checked. */
  write(
    user: User,
    application: ProjectApplication,
    { cvId, signedTerms, ...typed }: Partial<Applicant> & { signedTerms?: number[] },
    lastStep?: number,
  ) {
    this.requireEditable(application)
    const terms = this.termsOf(application)
    const isOutdated = application.state ? terms.length && !signedTerms?.length : signedTerms?.length !== terms.length
    if (typed.signUrl && signedTerms && (isOutdated || signedTerms.some(id => !terms.includes(id))))
      throw new Refusal('项目或时间刚刚改过，请重新打开申请表，读完新合同再签名')
    for (const url of [typed.headImg, typed.signUrl]) {
      if (url && !this.services.files.find(url, user))
        throw new Refusal('图片不存在，请重新上传')
    }
    const isNewResume = cvId !== undefined && cvId !== application.cvId
    const isSigned = typed.signUrl && typed.signUrl !== application.signUrl
    const changesContract = contractFields.some(field => ![undefined, application[field]].includes(typed[field]))
    const written = this.records.update(application.id, {
      ...typed,
      ...(!isSigned && changesContract && { signUrl: '' }),
      ...(isNewResume && this.resumeFacts(user, cvId)),
    })
    return lastStep ? this.records.update(written.id, { lastStep: this.requireComplete(written, lastStep) }) : written
  }

  private resumeFacts(user: User, cvId: number) {
    if (!cvId)
      return { cvId, resumeName: '', attachedCvDate: '' }
    const resume = this.services.resumes.owned(cvId, user)
    return {
      cvId: resume.id,
      resumeName: resumeTitle(resume, this.services.resumes.basic(resume.id)),
      attachedCvDate: formatLongDate(this.services.store.now()),
    }
  }

  /** Returns the step if it is complete; throws otherwise. */
  private requireComplete(application: ProjectApplication, step: number) {
    const { part, fields } = applicationSteps(application.projectCrowd)[step - 1] ?? malformed()
    refuseIf(firstError(fields, application))
    if (part === 'projects')
      this.checkTerms(this.projectsOf(application))
    return step
  }

  private checkTerms(projects: AppliedProject[]) {
    if (!projects.length)
      throw new Refusal('请选择项目')
    for (const { projectId, termId } of projects) {
      if (!termId)
        throw new Refusal('请选择时间段')
      this.services.projects.openTerm(projectId, termId)
    }
  }

  /**
   * Deletes the applications of a user who closes their account. Contact details are kept if a fee may be refunded, and
   * more fields if a project is still to come or running. Returns whether there is such a project.
   */
  erase({ id: userId }: { id: number }) {
    const today = formatDate(this.services.store.now())
    const paid = this.applied.find({ userId, ifPaid: 1 })
    const current = paid.filter(applied =>
      applied.state === projectStates.admitted && this.shown(applied).gmtEnd >= today)
    const belongsTo = (application: ProjectApplication) => (applied: AppliedProject) =>
      applied.applicationId === application.id
    for (const application of this.records.find({ userId })) {
      const needed = [...contactFields, ...current.some(belongsTo(application)) ? careFields : []]
      const kept = Object.fromEntries(needed.map(field => [field, application[field]]))
      if (paid.some(belongsTo(application)))
        this.records.update(application.id, { ...blankApplicant, ...kept, resumeName: '', attachedCvUrl: '' })
      else this.records.remove({ id: application.id })
    }
    return current.length > 0
  }

  /** Any decision also marks the whole application as decided. */
  setState({ id, applicationId, steps }: AppliedProject, state: ProjectState, noPassReason = '') {
    const moved = this.applied.update(id, {
      state,
      steps: [...steps, { state, noPassReason, gmtCreate: formatLongDate(this.services.store.now()) }],
    })
    if (state !== projectStates.submitted)
      this.records.update(applicationId, { state: projectApplicationStates.decided })
    if (state === projectStates.refunded)
      this.closeWorkspace?.(moved)
    if (state !== projectStates.admitted || !this.openWorkspace)
      return moved
    this.openWorkspace(moved)
    return this.applied.update(id, { pushState: 1 })
  }
}
