import type { JobEmail, JobInfo } from '@domain/records'
import { ask } from '@/platform/dialogs'
import { openPage } from '@/platform/pages'
import { storage } from '@/platform/storage'
import { http } from '../service'

declare module '@/platform/storage' {
  interface Keys {
    /** The position whose employer the next mail is for. */
    resumeEmail: string
    jobName: string
  }
}

/**
 * Whether a letter is to be mended before it leaves with these: something may be open in it, or it names a number that
 * its writer no longer has. Nothing where they go back.
 */
export async function toMend(letter: Pick<JobEmail, 'emailTitle' | 'emailBody'> | undefined, attachmentList: { cvId?: number }[]) {
  const fault = letter && (await http.load('app/email/sendemail/checkContacts', { ...letter, attachmentList })).fault
  return !!fault && ask(fault, { yes: '去修改', no: '仍要发出' })
}

/** A mail to whoever offers the position. */
export function writeTo({ resumeEmail, jobName }: JobInfo) {
  storage.set('resumeEmail', resumeEmail)
  storage.set('jobName', jobName)
  void openPage('/pages/job/writeEmail')
}
