import type { CallReply } from '@domain/calls'
import type { SchoolHomework } from '@domain/records'
import { httpNoToken } from '@/common/service'
import { addressOf } from '@/platform/address'
import { openPage, usePage } from '@/platform/pages'
import { visiblePage } from '@/platform/stack'
import { keepPerSession, storage } from '@/platform/storage'

declare module '@/platform/storage' {
  interface Keys {
    /**
     * The current step of signing in with a student number. The phone may close the app while the student looks up the
     * SMS code.
     */
    schoolSignIn: {
      step: 'password' | 'phone'
      school: CallReply<'app/sch/checkSchIfCooperation'>['schRegistrationInfo']
      studentId: string
    }
  }
}
keepPerSession('schoolSignIn')

/** Opens the sign-in with a student number, which then returns to the given page. */
export function signInAtSchool(schoolAbbr: string, page = usePage()) {
  storage.set('backUrl', addressOf(page))
  return openPage('/pages/school/login', { schoolAbbr })
}

/** Opens the sign-in for homework, such as a test or a career plan. `show` gets the kind of homework. */
export async function signInForHomework(
  linkShareId: string,
  show = (_kind: SchoolHomework['linkId']) => {},
  page = usePage(),
) {
  const { schoolInfo, linkId } = await httpNoToken.get('school/schpersonalitylink/getSchoolInfoByLinkShareId', { linkShareId })
  show(linkId)
  if (page === visiblePage.value)
    await signInAtSchool(schoolInfo.schoolAbbr, page)
}
