import type { Given } from '@domain/calls'
import type { SchoolHomework } from '@domain/records'
import { httpNoToken } from '@/common/service'
import { addressOf } from '@/platform/address'
import { openPage, usePage } from '@/platform/pages'
import { top } from '@/platform/stack'
import { keepPerSession, storage } from '@/platform/storage'

declare module '@/platform/storage' {
  interface Keys {
    /** How far a student has come. The phone may drop the app while they look up the code. */
    schoolSignIn: {
      step: 'password' | 'phone'
      school: Given<'app/sch/checkSchIfCooperation'>['schRegistrationInfo']
      studentId: string
    }
  }
}
keepPerSession('schoolSignIn')

/**
 * Students of partner schools sign in with the number that their school gave them, and come back to the page that
 * asked.
 */
export function signInAtSchool(schoolAbbr: string, page = usePage()) {
  storage.set('backUrl', addressOf(page))
  return openPage('/pages/school/login', { schoolAbbr })
}

/** The same for a test or a plan that a school has set. `show` hears which: that may have a page of its own. */
export async function signInForHomework(
  linkShareId: string,
  show = (_kind: SchoolHomework['linkId']) => {},
  page = usePage(),
) {
  const { schoolInfo, linkId } = await httpNoToken.get('school/schpersonalitylink/getSchoolInfoByLinkShareId', { linkShareId })
  show(linkId)
  if (page === top.value)
    await signInAtSchool(schoolInfo.schoolAbbr, page)
}
