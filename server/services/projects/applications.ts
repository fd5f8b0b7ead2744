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
} from '@domain/projects/applications'
import type { Flag, User, VeltoProjectInfo } from '@domain/records'
import type { Provides, Services } from '..'
import type { Records } from '../../store'
import { formatDate, formatLongDate } from '@domain/dates'
import { firstFault } from '@domain/forms'
import { applicationSteps } from '@domain/projects/applicationForms'
import { blankApplicant, canBeChanged, lastDay, mostProjects, projectStates, toHandIn, tooManyProjects } from '@domain/projects/applications'
import { titleOf } from '@domain/resumes/fileName'
import { check, malformed, own, Refusal } from '../../refusals'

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

const begun = { ...blankApplicant, state: 0, lastStep: 0, gmtSubmit: '', resumeName: '', attachedCvDate: '', attachedCvUrl: '' } as const

/** What is true of the same person the next time, too. */
const lasting = [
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

/** By what the staff reach somebody whose fee goes back, and what whoever looks after them at a project must know. */
const reaching = ['userName', 'phone', 'email'] as const
const caring = ['ifDrugAllergy', 'emergencyContact', 'emergencyContactRelation', 'emergencyContactPhone'] as const

/** Whoever stands in a contract, which the guardian has signed as it was. */
const contracting = ['userName', 'emergencyContact'] as const

const handedIn = Object.values(projectStates).filter(state => state !== projectStates.chosen)

interface Choice { id: number, termId: number }

/** Who has applied for which projects, and what has come of it. */
export class ProjectApplications {
  readonly records: Records<ProjectApplication>
  readonly applied: Records<AppliedProject>
  readonly education: Records<EducationEntry>
  readonly english: Records<EnglishEntry>
  /** Opens the workspace of somebody who has just been admitted, in the same transaction. */
  openWorkspace?: (applied: AppliedProject) => void
  /** Takes back what came with it, when the fee goes back. */
  closeWorkspace?: (applied: AppliedProject) => void

  constructor(private services: Pick<Services, 'files' | 'projects' | 'resumes' | 'store'>) {
    const { store, projects } = services
    this.records = store.records('projectApplication')
    this.applied = store.records('appliedProject')
    this.education = store.records('projectApplyEdu')
    this.english = store.records('projectApplyEng')
    projects.applied = projectId => this.applied.count({ projectId, state: handedIn })
  }

  /** The user's own one with this number. */
  get(applyNo: string, { id: userId }: { id: number }) {
    return own(this.records.first({ applyNo, userId }), { id: userId })
  }

  /** As its form shows it. */
  seen(application: ProjectApplication): ProjectApplication {
    const { cvId } = application
    return cvId && !this.services.resumes.records.get(cvId)?.delFlag ? { ...application, goneCvId: cvId } : application
  }

  /** The user's own one with this id, as long as it may be changed. */
  open(id: unknown, user: { id: number }) {
    return this.stillOpen(own(this.records.get(id), user))
  }

  stillOpen(application: ProjectApplication) {
    if (!canBeChanged(application, this.projectsOf(application)))
      throw new Refusal(application.state === 1 ? '申请已经提交，正在审核' : '申请已经处理完，不能再修改')
    return application
  }

  /** Its projects, in the order in which they were chosen. */
  projectsOf({ id: applicationId }: Pick<ProjectApplication, 'id'>) {
    return this.applied.find({ applicationId })
  }

  /** What is under way for the same person in a term: each of their parents may have applied. */
  twins({ termId }: AppliedProject, idCard: string, by: { userId?: number } = {}) {
    const same = [idCard, idCard.toUpperCase(), idCard.toLowerCase()]
    const applicationId = idCard ? this.records.find({ ...by, idCard: same }).map(({ id }) => id) : []
    const state = [projectStates.submitted, projectStates.accepted, projectStates.admitted]
    return this.applied.find({ applicationId, termId, state })
  }

  /** A project that this user takes part in, with the application that led there; whoever isn't admitted is refused. */
  admission(appliedId: unknown, user: { id: number }) {
    const applied = own(this.applied.get(appliedId), user)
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

  onOffer = ({ details: _, ...project }: VeltoProjectInfo): OpenProject => ({
    ...project,
    veltoProjectTermList: this.services.projects.openTerms(project),
  })

  /** As the form has it: a term that has begun meanwhile must be chosen anew. */
  chosen = ({ projectId, termId, state, steps }: AppliedProject): ChosenProject => {
    const project = this.onOffer(this.services.projects.get(projectId))
    return {
      ...project,
      state,
      noPassReason: steps.at(-1)?.noPassReason ?? '',
      termId: project.veltoProjectTermList.some(({ id }) => id === termId) ? termId : 0,
    }
  }

  /**
   * Keeps the choice of projects. The first time it begins an application; the same number again means the same one.
   */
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
    const known = id ? own(this.records.get(id), user) : this.records.first({ applyNo, userId: user.id })
    const application = known
      ? this.stillOpen(known)
      : this.begin(user, { applyNo: this.free(applyNo), projectCrowd, shareUserId })
    this.chooseProjects(application, choices)
    return lastStep ? this.records.update(application.id, { lastStep: this.finished(application, 1) }) : application
  }

  /** What somebody has told before isn't asked again: it stands in the form, and can be changed. */
  private begin(
    user: User,
    fields: Pick<ProjectApplication, 'applyNo' | 'projectCrowd' | 'shareUserId'>,
  ): ProjectApplication {
    const { id: userId } = user
    const { projectCrowd } = fields
    const last = this.records.first({ userId, projectCrowd }, { latestFirst: true })
    const told = Object.fromEntries(lasting.map(field => [field, last?.[field] ?? '']))
    const application = this.records.insert({
      ...begun,
      ...(last ? told : this.knownOf(user, projectCrowd)),
      ...fields,
      userId,
    })
    for (const entries of [this.education, this.english]) {
      for (const { id: _, ...entry } of last ? entries.find({ applicationId: last.id }, { by: 'place' }) : [])
        entries.insert({ ...entry, applicationId: application.id } as never)
    }
    return application
  }

  /** The account of a pupil may be a parent's: it tells how they are reached, and not who applies. */
  private knownOf({ userName, tel: phone, email, onlineCvId, gender }: User, projectCrowd: Flag): Partial<Applicant> {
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

  /** Two phones can make one number in the same moment: the later one gets the next. */
  private free(applyNo: string): string {
    if (!/^\d{8,20}$/.test(applyNo))
      malformed()
    return this.records.count({ applyNo }) ? this.free(String(BigInt(applyNo) + 1n)) : applyNo
  }

  private termsOf(application: ProjectApplication) {
    return toHandIn(application, this.projectsOf(application)).map(({ termId }) => termId)
  }

  /** A guardian has signed for what was chosen then: another choice needs another signature. */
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
    if (choices.length > mostProjects)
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

  /** What was refused can be asked for again at another term; other projects need another application. */
  private chooseAgain(application: ProjectApplication, choices: Choice[]) {
    for (const { id, termId } of choices) {
      const refused = this.projectsOf(application).find(
        ({ projectId, state }) => projectId === id && state === projectStates.refused,
      )
      if (refused && termId)
        this.applied.update(refused.id, { termId: this.services.projects.openTerm(id, termId).id })
    }
  }

  /** Keeps what was typed. With `lastStep` that step is finished, and must be complete. */
  write(
    user: User,
    application: ProjectApplication,
    { cvId, signedTerms, ...typed }: Partial<Applicant> & { signedTerms?: number[] },
    lastStep?: number,
  ) {
    this.stillOpen(application)
    const terms = this.termsOf(application)
    const isUnread = application.state ? terms.length && !signedTerms?.length : signedTerms?.length !== terms.length
    if (typed.signUrl && signedTerms && (isUnread || signedTerms.some(id => !terms.includes(id))))
      throw new Refusal('项目或时间刚刚改过，请重新打开申请表，读完新合同再签名')
    for (const url of [typed.headImg, typed.signUrl]) {
      if (url && !this.services.files.find(url, user))
        throw new Refusal('图片不存在，请重新上传')
    }
    const isNewResume = cvId !== undefined && cvId !== application.cvId
    const isSigned = typed.signUrl && typed.signUrl !== application.signUrl
    const isForOthers = contracting.some(field => ![undefined, application[field]].includes(typed[field]))
    const written = this.records.update(application.id, {
      ...typed,
      ...(!isSigned && isForOthers && { signUrl: '' }),
      ...(isNewResume && this.resumeFacts(user, cvId)),
    })
    return lastStep ? this.records.update(written.id, { lastStep: this.finished(written, lastStep) }) : written
  }

  private resumeFacts(user: User, cvId: number) {
    if (!cvId)
      return { cvId, resumeName: '', attachedCvDate: '' }
    const resume = this.services.resumes.owned(cvId, user)
    return {
      cvId: resume.id,
      resumeName: titleOf(resume, this.services.resumes.basic(resume.id)),
      attachedCvDate: formatLongDate(this.services.store.now()),
    }
  }

  /** Answers the step, if nothing of it is missing. */
  private finished(application: ProjectApplication, step: number) {
    const { part, fields } = applicationSteps(application.projectCrowd)[step - 1] ?? malformed()
    check(firstFault(fields, application))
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
   * Whoever leaves takes along what they have told. Where a fee may have to go back they can still be reached, and
   * looked after until the project is over: answers whether one is ahead.
   */
  erase({ id: userId }: { id: number }) {
    const today = formatDate(this.services.store.now())
    const paid = this.applied.find({ userId, ifPaid: 1 })
    const ahead = paid.filter(one => one.state === projectStates.admitted && this.shown(one).gmtEnd >= today)
    const isOf = (application: ProjectApplication) => (one: AppliedProject) => one.applicationId === application.id
    for (const application of this.records.find({ userId })) {
      const needed = [...reaching, ...ahead.some(isOf(application)) ? caring : []]
      const left = Object.fromEntries(needed.map(field => [field, application[field]]))
      if (paid.some(isOf(application)))
        this.records.update(application.id, { ...blankApplicant, ...left, resumeName: '', attachedCvUrl: '' })
      else this.records.remove({ id: application.id })
    }
    return ahead.length > 0
  }

  /** Notes what has come of a project. The first decision shows its application project by project. */
  move({ id, applicationId, steps }: AppliedProject, state: ProjectState, noPassReason = '') {
    const moved = this.applied.update(id, {
      state,
      steps: [...steps, { state, noPassReason, gmtCreate: formatLongDate(this.services.store.now()) }],
    })
    if (state !== projectStates.submitted)
      this.records.update(applicationId, { state: 2 })
    if (state === projectStates.refunded)
      this.closeWorkspace?.(moved)
    if (state !== projectStates.admitted || !this.openWorkspace)
      return moved
    this.openWorkspace(moved)
    return this.applied.update(id, { pushState: 1 })
  }
}
