import type { ClassmatesWork, Participation, PracticeFile, PracticeSubmit, PracticeWork, ProjectPractice, ShownSubmit } from '@domain/projects/workspace'
import type { User } from '@domain/records'
import type { Provides, Services } from '..'
import type { Records } from '../../store'
import type { Place } from './workspaces'
import { formatLongDate } from '@domain/dates'
import { nameParts } from '@domain/jobs/jobApplications'
import { practiceError, submitStates, submitToSeeOthers } from '@domain/projects/workspace'
import { Refusal, refuseIf, requireOwn } from '../../refusals'
import { paginate } from '../../utils/pagination'
import { textWithPictures } from '../community/posts'
import { classIdOf, idInClass } from './projectClasses'

declare module '../../store' {
  interface Kinds { practiceSubmit: PracticeSubmit }
}

declare module '..' {
  interface Services { projectHomework: ProjectHomework }
}

export const provides: Provides = {
  projectHomework: services => new ProjectHomework(services),
}

/** Identifies the author of homework, because siblings can share an account. */
const authorOf = ({ id, userId, ifSibling }: Author) => ({ userId, siblingId: ifSibling ? id : null })
type Author = Pick<Participation, 'id' | 'userId' | 'ifSibling'>

const blank: PracticeWork = { title: '', content: '', projectPracticeSubmitFileList: [] }
const maxFiles = 20
const handedInStates = [submitStates.submitted, submitStates.reviewed]

/** The version that was handed in, or else the first draft. */
const submittedVersion = ({ draft, gmtSubmit, ...submit }: PracticeSubmit): ShownSubmit =>
  submit.status ? { ...submit, gmtModify: gmtSubmit, ifChanged: !!draft } : { ...submit, ...draft }
/** The version that its author edits. */
const editableVersion = ({ draft, gmtSubmit: _, ...submit }: PracticeSubmit): ShownSubmit =>
  draft ? { ...submit, ...draft, status: submitStates.draft } : submit

/** The new draft; null if it is the same as the version that was handed in. */
function draftOf(submit: PracticeSubmit | undefined, work: PracticeWork) {
  const isSame = (Object.keys(blank) as (keyof PracticeWork)[])
    .every(field => JSON.stringify(submit?.[field]) === JSON.stringify(work[field]))
  return submit?.status && isSame ? null : work
}

type Dependencies = Pick<
  Services,
  | 'files' | 'profiles' | 'projectClasses' | 'store' | 'users' | 'workspaces'
>

/** The homework of projects, and what participants hand in. */
export class ProjectHomework {
  readonly submits: Records<PracticeSubmit>

  constructor(private services: Dependencies) {
    const { store } = services
    this.submits = store.records('practiceSubmit')
  }

  assignments({
    group,
    programme,
    participation,
  }: Pick<Place, 'group' | 'programme'> & { participation: Author }): ProjectPractice[] {
    return programme.practices.map(({ day, materials, ...practice }, index) => {
      const id = idInClass(group, index)
      const submit = this.submits.first({ practiceId: id, ...authorOf(participation) })
      return {
        ...practice,
        id,
        gmtDue: this.services.projectClasses.dateOf(group, day),
        fjNum: materials.length,
        submitNum: this.submits.count({ practiceId: id, status: handedInStates }),
        projectPracticeSubmit: submit ? submittedVersion(submit) : null,
        projectResourcesInfoList: programme.materials.filter(({ name }) => materials.includes(name)),
      }
    })
  }

  /** The user's participation in the class of an assignment. `applyId` distinguishes siblings who share an account. */
  private participation(practiceId: number, { id: userId }: { id: number }, applyId?: number) {
    return this.services.workspaces.records
      .find({ classId: classIdOf(practiceId), userId }, { latestFirst: true })
      .find(({ projectType, sourceId }) => projectType || !applyId || sourceId === applyId)
  }

  /** An assignment of a class that the user takes part in. */
  get(practiceId: number, user: { id: number }, applyId?: number) {
    const participation = this.participation(practiceId, user, applyId)
    const practice
      = participation
        && this.assignments(this.services.workspaces.of(participation.id, user)).find(({ id }) => id === practiceId)
    if (!practice)
      throw new Refusal('作业不存在，或者项目费已经退还', 404)
    return practice
  }

  /** An assignment with the version of the homework that its author edits. */
  forEditing(practiceId: number, user: { id: number }, applyId?: number): ProjectPractice {
    const practice = this.get(practiceId, user, applyId)
    const submit = this.submits.get(practice.projectPracticeSubmit?.id)
    return { ...practice, projectPracticeSubmit: submit ? editableVersion(submit) : null }
  }

  /**
   * Saves a draft, or hands it in if `status` is `submitStates.submitted`. Until then, others see the version that was
   * handed in before.
   */
  save(
    user: User,
    { practiceId, linkApplyId, title, content, status }:
    Pick<PracticeWork, 'title' | 'content'> & { practiceId: number, linkApplyId?: number, status?: 0 | 3 },
  ) {
    const { projectPracticeSubmit: before } = this.forEditing(practiceId, user, linkApplyId)
    const { projectPracticeSubmitFileList } = before ?? blank
    const work: PracticeWork = { title, content: textWithPictures(content), projectPracticeSubmitFileList }
    if (before)
      this.services.store.checkVersions(before, work)
    const key = { practiceId, ...authorOf(this.participation(practiceId, user, linkApplyId)!) }
    if (status !== submitStates.submitted) {
      const fresh = { ...blank, status: submitStates.draft, gmtSubmit: '', remark: '', draft: work } as const
      return editableVersion(this.submits.put(key, { draft: draftOf(this.submits.first(key), work) }, fresh))
    }
    refuseIf(practiceError(work))
    // The teacher's comment on the last version stays until the teacher has read the new version.
    const handedIn = { ...work, status, gmtSubmit: formatLongDate(this.services.store.now()), draft: null }
    return editableVersion(this.submits.put(key, handedIn, { ...handedIn, remark: '' }))
  }

  /** Adds a file. It replaces one with the same name and size, which comes from a request that was repeated. */
  addFile(id: unknown, user: User, file: PracticeFile) {
    return this.changeFiles(requireOwn(this.submits.get(id), user), user, before =>
      [...before.filter(({ name, size }) => name !== file.name || size !== file.size), file])
  }

  /** Removes a file from the user's homework. Nothing happens if it was removed before. */
  removeFile(fileId: number, user: User) {
    const submit = this.submits
      .find({ userId: user.id }, { latestFirst: true })
      .find(submit => editableVersion(submit).projectPracticeSubmitFileList.some(({ id }) => id === fileId))
    return submit
      ? this.changeFiles(submit, user, before => before.filter(({ id }) => id !== fileId))
      : { projectPracticeSubmitFileList: [] }
  }

  /** Changes the files of the draft. */
  private changeFiles(submit: PracticeSubmit, user: User, change: (files: PracticeFile[]) => PracticeFile[]) {
    this.get(submit.practiceId, user)
    const { title, content, projectPracticeSubmitFileList: before } = submit.draft ?? submit
    const projectPracticeSubmitFileList = change(before)
    if (projectPracticeSubmitFileList.length > maxFiles)
      throw new Refusal(`最多上传${maxFiles}个附件`)
    // `updateQuietly` keeps the modification time, so that saving the text afterwards causes no conflict.
    this.submits.updateQuietly(submit, { draft: draftOf(submit, { title, content, projectPracticeSubmitFileList }) })
    return { projectPracticeSubmitFileList }
  }

  file(url: string, user: User): PracticeFile {
    const file = this.services.files.find(url, user)
    if (!file)
      throw new Refusal('附件不存在，请重新上传')
    return { id: file.id, url, size: file.size, ...nameParts(file.name) }
  }

  /** The assignment of the user's homework, which they can read even if they no longer take part. */
  private assignmentOf({ practiceId, userId }: PracticeSubmit) {
    const group = this.services.projectClasses.records.get(classIdOf(practiceId))!
    const programme = this.services.projectClasses.programme(group)
    return this.assignments({ group, programme, participation: { id: 0, userId } }).find(({ id }) => id === practiceId)!
  }

  /** A piece of homework by its id. Users can read classmates' work once they have handed in their own. */
  read(id: unknown, user: User) {
    const submit = this.submits.get(id)
    if (!submit || (submit.userId !== user.id && !submit.status))
      throw new Refusal('作业不存在或已删除', 404)
    const isOwn = submit.userId === user.id
    const practice = isOwn ? this.assignmentOf(submit) : this.get(submit.practiceId, user)
    if (!isOwn && !this.submits.count({ practiceId: submit.practiceId, userId: user.id, status: handedInStates }))
      throw new Refusal(submitToSeeOthers)
    const shown = submittedVersion(submit)
    return {
      projectPracticalInfo: { ...practice, projectPracticeSubmit: isOwn ? shown : { ...shown, remark: '', ifChanged: false } },
      userName: this.nameOf(submit.userId),
      isOwn,
      isMember: !!this.participation(submit.practiceId, user),
    }
  }

  nameOf(userId: number) {
    const user = this.services.users.get(userId)
    return this.services.profiles.records.first({ userId })?.name || user?.nickName || user?.userName || '同学'
  }

  /** The participant's name, for the staff. Siblings can share an account. */
  authorName({ practiceId, userId, siblingId }: PracticeSubmit) {
    return this.services.workspaces.records
      .find({ classId: classIdOf(practiceId), userId })
      .find(({ id, ifSibling }) => siblingId ? id === siblingId : !ifSibling)
      ?.userName
  }

  /** What classmates have handed in, the latest first. */
  ofClass(practiceId: number, user: User, query: Record<string, unknown>) {
    this.get(practiceId, user)
    const others = this.submits
      .find({ practiceId, status: handedInStates }, { by: 'gmtSubmit', latestFirst: true })
      .filter(({ id, userId }) => userId !== user.id && id !== query.submitId)
    return paginate(others, query, ({ id, title, gmtSubmit: gmtModify, userId }): ClassmatesWork => {
      const headImg
        = this.services.profiles.records.first({ userId })?.headImg || this.services.users.get(userId)?.headImg || ''
      return { id, title, gmtModify, userName: this.nameOf(userId), headImg }
    })
  }
}
