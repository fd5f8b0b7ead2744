import type { CallInput } from '@domain/calls'
import type { CvBasic, FileCollection, Flag, Position, Stored, User } from '@domain/records'
import type { Provides, Services } from '..'
import type { Records } from '../../store'
import {
  maxAttachmentBytes,
  maxAttachments,
  nameParts,
  tooLargeAttachments,
  tooManyAttachments,
} from '@domain/jobs/jobApplications'
import { payUnits } from '@domain/jobs/positions'
import { attachmentTypes } from '@domain/jobs/states'
import { fileName, isGenericName, resumeTitle } from '@domain/resumes/fileName'
import { applyStatuses } from '@domain/resumes/resumeForEmployers'
import { Refusal, removeOwn, requireOwn } from '../../refusals'
import { jobMeant } from '../professions/jobsMeant'
import { translatePlace } from '../resumes/translation/places'
import { stepsFrom } from './match'

/** An uploaded file that its owner can attach to applications. */
interface StoredFile extends Stored { userId: number, name: string, suffix: string, size: number, url: string }

/** A default attachment: the id of a file or of a resume. */
interface ChosenAttachment { fileId?: number, cvId?: number }

declare module '../../store' {
  interface Kinds {
    fileCollection: StoredFile
    defaultFileList: Stored & { userId: number, chosen: ChosenAttachment[] }
  }
}

declare module '..' {
  interface Services { attachments: Attachments }
}

export const provides: Provides = {
  attachments: services => new Attachments(services),
}

/** An attachment in a request: a resume by its id, a file by its id or path. */
export type AttachmentInput = NonNullable<CallInput<'app/email/sendemail/send'>['attachmentList']>[number]

/** An attachment of a mail, with the resume from which it was printed. */
export interface MailAttachment { name: string, url: string, cvId?: number }

/** The name without extension. Some callers send it with the extension, others without. */
const withoutExtension = (name: string, suffix: string) =>
  (name.endsWith(`.${suffix}`) ? nameParts(name).name : name).slice(0, 100)

/** Attachments of mails: files and resumes. Resumes are printed when the mail is sent. */
export class Attachments {
  private uploads: Records<StoredFile>
  private defaults: Records<Stored & { userId: number, chosen: ChosenAttachment[] }>

  constructor(private services: Pick<Services, 'files' | 'outbox' | 'printer' | 'resumes' | 'store'>) {
    const { store } = services
    this.uploads = store.records('fileCollection')
    this.defaults = store.records('defaultFileList')
  }

  /** The user's files, and the default attachments of applications: the online resume, unless others are chosen. */
  of(user: User) {
    const entries = this.chosen(user)
    return {
      list: this.uploads.find({ userId: user.id }, { latestFirst: true }).map(file =>
        this.shownFile(
          file,
          entries.some(({ fileId }) => fileId === file.id),
        ),
      ),
      defaultList: entries.map(entry =>
        entry.cvId ? this.shownResume(entry.cvId, user) : this.shownFile(this.uploads.get(entry.fileId)!, true),
      ),
    }
  }

  /** Sets the default attachments of applications. */
  choose(user: User, sent: AttachmentInput[]) {
    checkNumber(sent)
    const chosen = sent.map(({ id, cvId }): ChosenAttachment => cvId
      ? { cvId: this.services.resumes.owned(cvId, user).id }
      : { fileId: requireOwn(this.uploads.get(id), user).id })
    this.defaults.put({ userId: user.id }, { chosen })
  }

  add(user: User, url: string, name: string) {
    const file = this.services.files.find(url, user)
    if (!file)
      throw new Refusal('文件不存在，请重新上传')
    const { suffix } = nameParts(file.name)
    return this.shownFile(
      this.uploads.insert({
        userId: user.id,
        name: withoutExtension(name, suffix) || nameParts(file.name).name,
        suffix,
        size: file.size,
        url: file.url,
      }),
      false,
    )
  }

  rename(user: User, id: number, name: string) {
    const file = requireOwn(this.uploads.get(id), user)
    const title = withoutExtension(name, file.suffix)
    if (!title)
      throw new Refusal('请填写附件名称')
    this.uploads.update(file.id, { name: title })
  }

  /** Deletes a file. Its content is kept if it was sent: receivers may still open it. */
  remove(user: User, id: unknown) {
    removeOwn(this.uploads.get(id), user, (file) => {
      this.uploads.remove({ id: file.id })
      if (!this.services.outbox.hasSent(user, file.url))
        this.services.files.remove(file)
    })
  }

  /**
   * Prepares attachments for a mail, and prints the resumes. `positions` are the positions that the recipient offers. A
   * file that is given by its path must belong to the user.
   */
  async pack(user: User, sent: AttachmentInput[], positions: Offer[] = []): Promise<MailAttachment[]> {
    checkNumber(sent)
    const packed: MailAttachment[] = []
    for (const { id, cvId, url, name = '' } of sent) {
      // The file may have been deleted since the page was loaded.
      if (!cvId && id && this.uploads.get(id)?.userId !== user.id)
        throw new Refusal('附件已经删除，请重新添加')
      const file = cvId ? await this.print(cvId, user, positions, name) : this.uploaded(user, url, name)
      packed.push({ ...file, name: uniqueFileName(packed, file.name) })
    }
    const size = packed.reduce((sum, { url }) => sum + this.services.files.find(url)!.size, 0)
    if (size > maxAttachmentBytes)
      throw new Refusal(tooLargeAttachments)
    return packed
  }

  /** Prints a resume as a PDF file, named `customName` or like the resume. */
  async print(id: unknown, user: User, positions: Offer[] = [], customName = '') {
    const source = this.services.resumes.toPrint(id, user)
    source.basic = { ...source.basic, ...compatiblePreferences(positions, source.basic) }
    // Employers need the contact details. `ifHideInfo` is meant for shared links, and users can't switch it off for the
    // online resume.
    if (source.resume.ifOnline)
      source.resume = { ...source.resume, ifHideInfo: 0 }
    const named = customName ? { resumeName: customName.slice(0, 100), lang: source.resume.lang } : source.resume
    const title = resumeTitle(named, source.basic)
    try {
      const cvId = source.resume.id
      const { url, name } = this.services.files.save(
        await this.services.printer.pdf(source),
        `${fileName(title)}.pdf`,
        user,
        { cvId },
      )
      return { url, name, cvId }
    }
    catch (fault) {
      throw fault instanceof Refusal ? new Refusal(`「${title}」：${fault.message}`, fault.code) : fault
    }
  }

  /** The id of the resume that was printed in this file. A former online resume counts as the current online resume. */
  resumeIn(url: string, user: User) {
    const { files, resumes } = this.services
    const cvId = files.find(url)?.cvId
    return resumes.findOwned(resumes.records.get(cvId)?.ifOnline ? user.onlineCvId : cvId, user)?.id
  }

  private uploaded(user: User, path = '', customName = '') {
    const file = this.services.files.find(path.replace(/^temp_cv_pdf\//, ''), user)
    if (!file)
      throw new Refusal('附件不存在，请重新添加')
    const { name, suffix } = nameParts(file.name)
    const title = customName.slice(0, 100) || name
    const owner = isGenericName(title) && this.services.resumes.nameOf(user)
    return { url: file.url, name: `${fileName(owner ? `${owner}的简历` : title)}.${suffix}`, cvId: file.cvId }
  }

  private chosen(user: User) {
    const chosen = this.defaults.first({ userId: user.id })?.chosen ?? []
    const remaining = chosen.filter(({ fileId, cvId }) =>
      cvId ? this.services.resumes.records.get(cvId)?.delFlag : this.uploads.get(fileId),
    )
    const isResume = ({ cvId }: ChosenAttachment) => !!cvId
    // If the chosen resume was deleted, the online resume takes its place.
    const isResumeMissing = !remaining.length || (chosen.some(isResume) && !remaining.some(isResume))
    const { onlineCvId: cvId } = user
    return isResumeMissing && this.services.resumes.records.get(cvId) ? [{ cvId }, ...remaining] : remaining
  }

  private shownFile({ userId, ...file }: StoredFile, isDefault: boolean): FileCollection {
    return { ...file, fileType: attachmentTypes.file, ifDefault: Number(isDefault) as Flag }
  }

  private shownResume(cvId: number, user: User): FileCollection {
    const resume = this.services.resumes.owned(cvId, user)
    const name = resume.ifOnline ? '在线简历' : resumeTitle(resume, this.services.resumes.basic(cvId))
    return {
      id: '',
      cvId,
      name,
      suffix: 'pdf',
      size: 0,
      url: '',
      fileType: attachmentTypes.resume,
      ifDefault: 1,
      gmtCreate: resume.gmtCreate,
      gmtModify: resume.gmtModify,
    }
  }
}

type Offer = Pick<Position, 'jobThree' | 'jobType' | 'workCity' | 'compensationUnit' | 'salaryMoneyLowest'>

/** Removes job preferences that don't fit one of these positions: another job or city, or more pay than offered. */
function compatiblePreferences(
  positions: Offer[],
  { expectJob = '', applyStatus, targetCityName = '', expectSalary = '' }: CvBasic,
): Partial<CvBasic> {
  const jobs = expectJob.split('、').filter(name => jobMeant(name))
  const steps = stepsFrom(jobs)
  const isOther = ({ jobThree }: Offer) => jobs.length > 0 && steps(jobThree) > 1
  const isOtherKind = ({ jobType }: Offer) => !!applyStatus && applyStatuses[jobType] !== Number(applyStatus)
  const isElsewhere = ({ workCity }: Offer) =>
    ![workCity, translatePlace(workCity, 1) ?? workCity].some(city => targetCityName.includes(city))
  // The upper limit of an expected salary such as "8-10K", "8000-9500元" or "1-1.5万", in thousands. A text without a
  // number is never removed.
  const last = Number(expectSalary.replace(/,|\d\d薪/g, '').match(/[\d.]+/g)?.at(-1))
  const most = expectSalary.includes('万') ? last * 10 : last < 1000 ? last : last / 1000
  const isMore = ({ compensationUnit, salaryMoneyLowest }: Offer) =>
    payUnits[compensationUnit] === 'K' && most <= salaryMoneyLowest
  return {
    expectJob: positions.some(isOther) ? '' : expectJob,
    targetCityName: positions.some(isElsewhere) ? '' : targetCityName,
    expectSalary: positions.some(isMore) ? '' : expectSalary,
    ...positions.some(isOtherKind) && { applyStatus: '', onceAWeek: '', internship: '' },
  }
}

/** Numbers repeated file names, such as "林晓的简历(2).pdf". */
function uniqueFileName(others: MailAttachment[], wantedName: string) {
  const { name, suffix } = nameParts(wantedName)
  let uniqueName = wantedName
  for (let number = 2; others.some(file => file.name === uniqueName); number++)
    uniqueName = `${name}(${number}).${suffix}`
  return uniqueName
}

function checkNumber({ length }: AttachmentInput[]) {
  if (length > maxAttachments)
    throw new Refusal(tooManyAttachments)
}
