import type { CoverLetter, JobInfo } from '@domain/records'
import { ask } from '@/platform/dialogs'
import { openPage } from '@/platform/pages'
import { storage } from '@/platform/storage'
import { http } from '../service'

declare module '@/platform/storage' {
  interface Keys {
    /** The employer's address and the name of the position for the next mail. */
    resumeEmail: string
    jobName: string
  }
}

/**
 * Whether the user wants to correct a cover letter before sending it, for example because of a blank or an old phone
 * number. Returns `undefined` if they cancel.
 */
export async function wantsToCorrect(letter: Pick<CoverLetter, 'emailTitle' | 'emailBody'> | undefined, attachmentList: { cvId?: number }[]) {
  const fault = letter && (await http.load('app/email/sendemail/checkContacts', { ...letter, attachmentList })).fault
  return !!fault && ask(fault, { yes: '去修改', no: '仍要发出' })
}

/** Opens the page for writing a mail to the employer. */
export function writeTo({ resumeEmail, jobName }: JobInfo) {
  storage.set('resumeEmail', resumeEmail)
  storage.set('jobName', jobName)
  void openPage('/pages/job/writeEmail')
}
