import type { FileCollection, ListedResume } from '@domain/records'
import { nameParts } from '@domain/jobs/jobApplications'
import { attachmentTypes } from '@domain/jobs/states'
import { resumeTitle, tutorNoteIn } from '@domain/resumes/fileName'
import { newResume } from '@domain/resumes/newResume'
import { message, withSpinner } from '@/platform/dialogs'
import { chooseFiles } from '@/platform/files'
import { http } from '../service'

const types = '.doc,.docx,.pdf,.txt,.jpg,.jpeg,.png,.webp,.xls,.xlsx,.ppt,.pptx,.zip,.rar'

const icons: Record<string, string> = {
  doc: 'i-tabler-file-type-doc text-[#3F6FD8]',
  xls: 'i-tabler-file-type-xls text-good',
  csv: 'i-tabler-table text-good',
  ppt: 'i-tabler-file-type-ppt text-warn',
  pdf: 'i-tabler-file-type-pdf text-accent-deep',
  jpg: 'i-tabler-photo text-[#3F8CFF]',
  jpeg: 'i-tabler-photo text-[#3F8CFF]',
  png: 'i-tabler-photo text-[#3F8CFF]',
  webp: 'i-tabler-photo text-[#3F8CFF]',
  zip: 'i-tabler-file-zip text-warn',
  rar: 'i-tabler-file-zip text-warn',
}
/** An attachment of a mail. Its name may differ from that of the stored file. */
export type MailFile = Pick<FileCollection, 'name' | 'suffix' | 'url' | 'cvId'> & {
  size?: number
  /** Tells the sender which of several resumes with the same name this is. Employers don't see the note. */
  note?: string
}

/** The icon for a file extension. */
export const fileIcon = (suffix: string) => icons[suffix] ?? icons[suffix.slice(0, 3)] ?? 'i-tabler-file text-ink-faint'

export const fullName = ({ name, suffix }: Pick<FileCollection, 'name' | 'suffix'>) => suffix ? `${name}.${suffix}` : name

/** Lets the user choose a file and uploads it. */
export async function uploadAttachment(path: 'app/upload/emailAttachApp' | 'app/upload/emailFile') {
  const [file] = await chooseFiles({ accept: types })
  return file && { ...(await withSpinner('上传中，请稍等', () => http.upload(path, file))).fileInfo, ...nameParts(file.name) }
}

/** Lets the user choose a file, and adds it to the files that they keep for applications. */
export async function addAttachment() {
  const file = await uploadAttachment('app/upload/emailAttachApp')
  if (!file)
    return
  const { fileCollection } = await withSpinner('保存中', () => http.put('app/filecollection/save', file))
  message('上传成功', 'success')
  return fileCollection
}

/** A resume as an attachment of all applications. A resume without a name is named after its owner. */
export function attachedResume({ id, resumeName, ownerName, lang, gmtModify }: ListedResume): FileCollection {
  const name = resumeName === newResume.resumeName ? resumeTitle({ resumeName, lang }, { name: ownerName }) : resumeName
  const file = { name, suffix: 'pdf', size: 0, url: '', fileType: attachmentTypes.resume }
  return { id: '', cvId: id, ...file, ifDefault: 0, gmtCreate: gmtModify, gmtModify }
}

/** A resume as the attachment of a single mail. Employers see the file name, so it doesn't contain the user's notes. */
export function mailedResume(resume: ListedResume): MailFile {
  const name = `${resumeTitle(resume, { name: resume.ownerName })}(${resume.lang ? '英文' : '中文'})`
  return { cvId: resume.id, name, suffix: 'pdf', url: '', note: tutorNoteIn(resume) }
}
