import type { ClassmatesWork, PracticeFile, PracticeSubmit, PracticeWork, ProjectPractice } from '@domain/projects/workspace'
import type { User } from '@domain/records'
import type { Provides } from '..'
import type { Records, Store } from '../../store'
import type { Files } from '../files'
import type { Profiles } from '../people/profiles'
import type { Users } from '../people/users'
import type { ProjectClasses } from './workspaceClasses'
import type { Place, Workspaces } from './workspaces'
import { formatLongDate } from '@domain/dates'
import { nameParts } from '@domain/jobs/applications'
import { practiceFault, seeOthersWork } from '@domain/projects/workspace'
import { cleanHtml } from '@domain/richText'
import { paged } from '../../listPage'
import { check, own, Refusal } from '../../refusals'
import { numbered } from './workspaceClasses'

declare module '../../store' {
  interface Kinds { practiceSubmit: PracticeSubmit }
}

declare module '..' {
  interface Services { practices: Practices }
}

export const provides: Provides = {
  practices: ({ store, files, profiles, projectClasses, users, workspaces }) =>
    new Practices(store, files, profiles, projectClasses, users, workspaces),
}

const blank: PracticeWork = { title: '', content: '', projectPracticeSubmitFileList: [] }
const mostFiles = 20

/** Homework of a project, and what its class hands in. */
export class Practices {
  readonly submits: Records<PracticeSubmit>

  constructor(
    private store: Store,
    private files: Files,
    private profiles: Profiles,
    private classes: ProjectClasses,
    private users: Users,
    private workspaces: Workspaces,
  ) {
    this.submits = store.records('practiceSubmit')
  }

  all({
    group,
    programme,
    participation: { userId },
  }: Pick<Place, 'group' | 'programme' | 'participation'>): ProjectPractice[] {
    return programme.practices.map(({ day, materials, ...practice }, index) => {
      const id = numbered(group, index)
      return {
        ...practice,
        id,
        gmtDue: this.classes.day(group, day),
        fjNum: materials.length,
        submitNum: this.submits.count({ practiceId: id, status: [1, 3] }),
        projectPracticeSubmit: this.submits.first({ practiceId: id, userId }) ?? null,
        projectResourcesInfoList: programme.materials.filter(({ name }) => materials.includes(name)),
      }
    })
  }

  /** A homework of the user's own class. */
  get(practiceId: number, user: { id: number }) {
    const participation = this.workspaces.records.first(
      { classId: Math.floor(practiceId / 1000), userId: user.id },
      { latestFirst: true },
    )
    const practice
      = participation && this.all(this.workspaces.of(participation.id, user)).find(({ id }) => id === practiceId)
    if (!practice)
      throw new Refusal('作业不存在或已删除', 404)
    return practice
  }

  /** Keeps what is written. What was handed in before stays as it is until `status` 3 hands in the rest. */
  save(
    user: User,
    { practiceId, title, content, status }: { practiceId: number, title: string, content: string, status: 0 | 3 },
  ) {
    const before = this.get(practiceId, user).projectPracticeSubmit
    const { projectPracticeSubmitFileList } = before?.draft ?? before ?? blank
    const work: PracticeWork = { title, content: cleanHtml(content, { pictures: true }), projectPracticeSubmitFileList }
    if (status === 0) {
      return this.submits.put(
        { userId: user.id, practiceId },
        { draft: work },
        { ...blank, status: 0, gmtSubmit: '', remark: '', draft: work },
      )
    }
    check(practiceFault(work))
    const handedIn = { ...work, status, gmtSubmit: formatLongDate(this.store.now()), remark: '', draft: null }
    return this.submits.put({ userId: user.id, practiceId }, handedIn)
  }

  /** Changes the files of what is being written. */
  changeFiles(id: unknown, user: User, change: (files: PracticeFile[]) => PracticeFile[]) {
    const submit = own(this.submits.get(id), user)
    this.get(submit.practiceId, user)
    const { title, content, projectPracticeSubmitFileList: before } = submit.draft ?? submit
    const projectPracticeSubmitFileList = change(before)
    if (projectPracticeSubmitFileList.length > mostFiles)
      throw new Refusal(`最多上传${mostFiles}个附件`)
    this.submits.update(submit.id, { draft: { title, content, projectPracticeSubmitFileList } })
    return { projectPracticeSubmitFileList }
  }

  file(url: string, user: User): PracticeFile {
    const file = this.files.find(url, user)
    if (!file)
      throw new Refusal('附件不存在，请重新上传')
    return { id: file.id, url, size: file.size, ...nameParts(file.name) }
  }

  /** A piece of work by its number: one's own, or that of a classmate for whoever has handed in theirs. */
  read(id: unknown, user: User) {
    const submit = this.submits.get(id)
    if (!submit || (submit.userId !== user.id && !submit.status))
      throw new Refusal('作业不存在或已删除', 404)
    const practice = this.get(submit.practiceId, user)
    const isOwn = submit.userId === user.id
    if (!isOwn && !practice.projectPracticeSubmit?.status)
      throw new Refusal(seeOthersWork)
    // What somebody is still writing is nobody else's.
    return {
      projectPracticalInfo: {
        ...practice,
        projectPracticeSubmit: isOwn ? submit : { ...submit, draft: null, remark: '' },
      },
      userName: this.nameOf(submit.userId),
      isOwn,
    }
  }

  nameOf(userId: number) {
    const user = this.users.get(userId)
    return this.profiles.records.first({ userId })?.name || user?.nickName || user?.userName || '同学'
  }

  /** What the others of the class have handed in, the latest first. */
  ofClass(practiceId: number, user: User, asked: Record<string, unknown>) {
    this.get(practiceId, user)
    const others = this.submits
      .find({ practiceId, status: [1, 3] }, { by: 'gmtSubmit', latestFirst: true })
      .filter(({ userId }) => userId !== user.id)
    return paged(others, asked, ({ id, title, gmtSubmit, userId }): ClassmatesWork => {
      const headImg = this.profiles.records.first({ userId })?.headImg || this.users.get(userId)?.headImg || ''
      return { id, title, gmtSubmit, userName: this.nameOf(userId), headImg }
    })
  }
}
