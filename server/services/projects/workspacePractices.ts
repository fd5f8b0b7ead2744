import type { ClassmatesWork, Participation, PracticeFile, PracticeSubmit, PracticeWork, ProjectPractice, ShownSubmit } from '@domain/projects/workspace'
import type { User } from '@domain/records'
import type { Provides, Services } from '..'
import type { Records } from '../../store'
import type { Place } from './workspaces'
import { formatLongDate } from '@domain/dates'
import { nameParts } from '@domain/jobs/applications'
import { practiceFault, seeOthersWork } from '@domain/projects/workspace'
import { paginate } from '../../pagination'
import { check, own, Refusal } from '../../refusals'
import { textWithPictures } from '../community/posts'
import { numbered } from './workspaceClasses'

declare module '../../store' {
  interface Kinds { practiceSubmit: PracticeSubmit }
}

declare module '..' {
  interface Services { practices: Practices }
}

export const provides: Provides = {
  practices: services => new Practices(services),
}

/** Whose homework it is: siblings may have one account. */
const authorOf = ({ id, userId, ifSibling }: Author) => ({ userId, siblingId: ifSibling ? id : null })
type Author = Pick<Participation, 'id' | 'userId' | 'ifSibling'>

const blank: PracticeWork = { title: '', content: '', projectPracticeSubmitFileList: [] }
const mostFiles = 20

/** As it was handed in; what nobody has seen yet, as it stands. */
const handedIn = ({ draft, gmtSubmit, ...submit }: PracticeSubmit): ShownSubmit =>
  submit.status ? { ...submit, gmtModify: gmtSubmit, ifChanged: !!draft } : { ...submit, ...draft }
/** As its author goes on with it. */
const written = ({ draft, gmtSubmit: _, ...submit }: PracticeSubmit): ShownSubmit =>
  draft ? { ...submit, ...draft, status: 0 } : submit

/** What is written beside the homework that was handed in: nothing as long as it says the same. */
function changed(submit: PracticeSubmit | undefined, work: PracticeWork) {
  const isSame = (Object.keys(blank) as (keyof PracticeWork)[])
    .every(field => JSON.stringify(submit?.[field]) === JSON.stringify(work[field]))
  return submit?.status && isSame ? null : work
}

/** What it builds on. */
type Needed = Pick<
  Services,
  | 'files' | 'profiles' | 'projectClasses' | 'store' | 'users' | 'workspaces'
>

/** Homework of a project, and what its class hands in. */
export class Practices {
  readonly submits: Records<PracticeSubmit>

  constructor(private services: Needed) {
    const { store } = services
    this.submits = store.records('practiceSubmit')
  }

  all({
    group,
    programme,
    participation,
  }: Pick<Place, 'group' | 'programme'> & { participation: Author }): ProjectPractice[] {
    return programme.practices.map(({ day, materials, ...practice }, index) => {
      const id = numbered(group, index)
      const submit = this.submits.first({ practiceId: id, ...authorOf(participation) })
      return {
        ...practice,
        id,
        gmtDue: this.services.projectClasses.day(group, day),
        fjNum: materials.length,
        submitNum: this.submits.count({ practiceId: id, status: [1, 3] }),
        projectPracticeSubmit: submit ? handedIn(submit) : null,
        projectResourcesInfoList: programme.materials.filter(({ name }) => materials.includes(name)),
      }
    })
  }

  /** By what somebody is in its class. Of siblings with one account `applyId` names the one whose project is open. */
  private participation(practiceId: number, { id: userId }: { id: number }, applyId?: number) {
    return this.services.workspaces.records
      .find({ classId: Math.floor(practiceId / 1000), userId }, { latestFirst: true })
      .find(({ projectType, sourceId }) => projectType || !applyId || sourceId === applyId)
  }

  /** A homework of the user's own class. */
  get(practiceId: number, user: { id: number }, applyId?: number) {
    const participation = this.participation(practiceId, user, applyId)
    const practice
      = participation
        && this.all(this.services.workspaces.of(participation.id, user)).find(({ id }) => id === practiceId)
    if (!practice)
      throw new Refusal('作业不存在，或者项目费已经退还', 404)
    return practice
  }

  /** The same, with what its author is writing in place of what was handed in. */
  toWrite(practiceId: number, user: { id: number }, applyId?: number): ProjectPractice {
    const practice = this.get(practiceId, user, applyId)
    const submit = this.submits.get(practice.projectPracticeSubmit?.id)
    return { ...practice, projectPracticeSubmit: submit ? written(submit) : null }
  }

  /** Keeps what is written. What was handed in before stays as it is until `status` 3 hands in the rest. */
  save(
    user: User,
    { practiceId, linkApplyId, title, content, status }:
    Pick<PracticeWork, 'title' | 'content'> & { practiceId: number, linkApplyId?: number, status?: 0 | 3 },
  ) {
    const { projectPracticeSubmit: before } = this.toWrite(practiceId, user, linkApplyId)
    const { projectPracticeSubmitFileList } = before ?? blank
    const work: PracticeWork = { title, content: textWithPictures(content), projectPracticeSubmitFileList }
    if (before)
      this.services.store.checkVersions(before, work)
    const key = { practiceId, ...authorOf(this.participation(practiceId, user, linkApplyId)!) }
    if (status !== 3) {
      const fresh = { ...blank, status: 0, gmtSubmit: '', remark: '', draft: work } as const
      return written(this.submits.put(key, { draft: changed(this.submits.first(key), work) }, fresh))
    }
    check(practiceFault(work))
    // What the teacher has said stands there until they have read the new version.
    const submitted = { ...work, status, gmtSubmit: formatLongDate(this.services.store.now()), draft: null }
    return written(this.submits.put(key, submitted, { ...submitted, remark: '' }))
  }

  /** The same file once more takes the place of the first: the answer to that got lost. */
  addFile(id: unknown, user: User, file: PracticeFile) {
    return this.changeFiles(own(this.submits.get(id), user), user, before =>
      [...before.filter(({ name, size }) => name !== file.name || size !== file.size), file])
  }

  /** Takes a file out of the homework that it belongs to. What is gone already may go again. */
  removeFile(fileId: number, user: User) {
    const submit = this.submits
      .find({ userId: user.id }, { latestFirst: true })
      .find(one => written(one).projectPracticeSubmitFileList.some(({ id }) => id === fileId))
    return submit
      ? this.changeFiles(submit, user, before => before.filter(({ id }) => id !== fileId))
      : { projectPracticeSubmitFileList: [] }
  }

  /** Changes the files of what is being written. */
  private changeFiles(submit: PracticeSubmit, user: User, change: (files: PracticeFile[]) => PracticeFile[]) {
    this.get(submit.practiceId, user)
    const { title, content, projectPracticeSubmitFileList: before } = submit.draft ?? submit
    const projectPracticeSubmitFileList = change(before)
    if (projectPracticeSubmitFileList.length > mostFiles)
      throw new Refusal(`最多上传${mostFiles}个附件`)
    // The text stays as it was read.
    this.submits.note(submit, { draft: changed(submit, { title, content, projectPracticeSubmitFileList }) })
    return { projectPracticeSubmitFileList }
  }

  file(url: string, user: User): PracticeFile {
    const file = this.services.files.find(url, user)
    if (!file)
      throw new Refusal('附件不存在，请重新上传')
    return { id: file.id, url, size: file.size, ...nameParts(file.name) }
  }

  /** What somebody has written stays theirs, whether or not they still take part. */
  private ownOf({ practiceId, userId }: PracticeSubmit) {
    const group = this.services.projectClasses.records.get(Math.floor(practiceId / 1000))!
    const programme = this.services.projectClasses.programme(group)
    return this.all({ group, programme, participation: { id: 0, userId } }).find(({ id }) => id === practiceId)!
  }

  /** A piece of work by its number: one's own, or that of a classmate for whoever has handed in theirs. */
  read(id: unknown, user: User) {
    const submit = this.submits.get(id)
    if (!submit || (submit.userId !== user.id && !submit.status))
      throw new Refusal('作业不存在或已删除', 404)
    const isOwn = submit.userId === user.id
    const practice = isOwn ? this.ownOf(submit) : this.get(submit.practiceId, user)
    if (!isOwn && !this.submits.count({ practiceId: submit.practiceId, userId: user.id, status: [1, 3] }))
      throw new Refusal(seeOthersWork)
    const shown = handedIn(submit)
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

  /** What the others of the class have handed in, the latest first. */
  ofClass(practiceId: number, user: User, asked: Record<string, unknown>) {
    this.get(practiceId, user)
    const others = this.submits
      .find({ practiceId, status: [1, 3] }, { by: 'gmtSubmit', latestFirst: true })
      .filter(({ id, userId }) => userId !== user.id && id !== asked.submitId)
    return paginate(others, asked, ({ id, title, gmtSubmit: gmtModify, userId }): ClassmatesWork => {
      const headImg
        = this.services.profiles.records.first({ userId })?.headImg || this.services.users.get(userId)?.headImg || ''
      return { id, title, gmtModify, userName: this.nameOf(userId), headImg }
    })
  }
}
