import type { All } from '.'
import type { PartnerSchool, SchoolStudent } from '../records'
import type { ShownCertificate } from '../schools/certificates'
import type { LinkField, ShareLink, SubmittedResume } from '../schools/links'
import type { SchoolPartner } from '../schools/partners'
import type { signInCodes } from '../schools/signInCodes'
import { aliases, get, id, numberOrEmpty, optional, post, severalMethods, text, textUpTo } from '.'

type ShownSchool = Pick<PartnerSchool, 'schoolName' | 'schoolAbbr' | 'motto'> & { schoolId: number }
/**
 * The next step of a student's sign-in. `ifReceive`: the student has just received this year's membership from the
 * school. `ifReceiveOver`: the school has no memberships left. `provenStudent` never reaches the client: the server
 * moves it into a cookie.
 */
interface SignInStep {
  code: typeof signInCodes[keyof typeof signInCodes]
  msg?: string
  token?: string
  ifReceive?: boolean
  ifReceiveOver?: boolean
  provenStudent?: string
}

const student = { schoolId: id, studentId: textUpTo(30) }
const shortText = textUpTo(50)

/**
 * A membership that a shared link offers. Paths of pictures are relative to `FILE_URL`. `school` gives the membership.
 */
interface SharedMembership {
  id: number
  shareTitle: string
  shareContent: string
  shareImg: string
  shareCoverImg: string
  coverImg: string
  days: number
  school?: string
  linkId?: number
}
export interface OfferedMembership { shareMemberType: SharedMembership }

/** The teacher's name is the first of `userName`, `nickName` and `tel` that isn't empty. */
export interface ShownLink extends Omit<ShareLink, 'mailbox'> {
  nickName: string
  tel: string
  folderId: number
  folderUrl: string
  /** The preview picture of the shared link, relative to `CDN_FILE_URL`. */
  imgUrl: string
}

/** What a student submits together with the resume. */
const submittedFields = {
  name: shortText,
  phone: shortText,
  email: textUpTo(100),
  schoolName: shortText,
  studentId: shortText,
  className: shortText,
  startYear: shortText,
  profession: shortText,
  industryTarget: shortText,
  jobTarget: shortText,
  jobAddress: shortText,
  customInfo: textUpTo(100),
} satisfies Record<LinkField, unknown>

const schoolCalls = {
  // Students sign in with their student number
  'school/schregistrationinfo/getSchoolInfoBySchoolAbbrNoLogin': get({ schoolAbbr: shortText }).gives<{ schRegistrationInfo: ShownSchool | null }>(),
  'school/schregistrationinfo/getSchoolListByKeyword/:text?': get().gives<{ list: { id: number, value: string }[] }>(),
  'app/sch/checkSchIfCooperation': get({ schoolId: id }).gives<{ ifCooperate: boolean, schRegistrationInfo: ShownSchool | null }>(),
  'app/sch/checkSchStudentInfo': post({ ...student, pwd: shortText }).gives<SignInStep>(),
  'app/sch/resetInitialPwd': post({ studentId: student.studentId, newPwd: shortText, reNewPwd: shortText }),
  'app/sch/studentLoginBindPhone': post({ ...student, phone: shortText, smsCode: shortText }).gives<SignInStep>(),

  // Teachers collect resumes
  'app/sch/getShareLinkInfoById/:linkShareId': get().gives<{ schoolInfo: ShownSchool | null, shareLinkEntity: ShownLink }>(),
  'app/sch/checkWithinTheRangeFromShareCv': get({ linkShareId: id }).gives<{
    ifInRange: boolean
    ifSubmit: boolean
    schStudentInfo: Partial<SchoolStudent> & { schoolName?: string }
  }>(),
  'app/getCvBasicInfoByResumeId/:resumeId': get().gives<{ cvBasicEntity: { name: string, phone: string, email: string } }>(),
  ...aliases(
    ['school/schsharecv/save', 'app/share/sharecv/save'],
    post({ cvId: id, shareLinkId: id, folderId: id, folderUrl: text, receiverId: id, ...submittedFields }),
  ),
  'app/share/sharelink/getShareLinkInfoById/:id': get().gives<{
    shareLinkEntity: ShownLink & { shareCvList: Pick<SubmittedResume, 'id' | 'name' | 'phone' | 'className' | 'gmtCreate' | 'url'>[] }
  }>(),
  'app/share/sharecv/sendBack': post({ id }),

  // Checking whether a certificate is genuine
  'common/certcertification/searchCertInfoByCertId': severalMethods({ idCard: shortText, certId: shortText }).gives<{
    certCertification: ShownCertificate | null
  }>(),
  'common/certcertification/queryCertInfoByCertId': get({ certId: shortText }).gives<{ certCertification: ShownCertificate | null }>(),

  // School employees apply for a partnership
  'app/shareUserInfo/getShareUserInfoV2': get().gives<{ shareUserInfo: SchoolPartner | null, userInfo: { tel: string, userDesId: string } }>(),
  'app/shareUserInfo/submitApplyToSign': post({
    name: shortText,
    school: shortText,
    department: shortText,
    departmentNature: numberOrEmpty,
    departmentNatureDesc: textUpTo(100),
    post: shortText,
    workNumber: shortText,
    phone: shortText,
    email: textUpTo(100),
    useNum: shortText,
    city: shortText,
    certificate: text,
  }).gives<{ id: number }>(),
  'share/shareuserinfo/getApplyInfoById/:id': get().gives<{ shareUserInfo: SchoolPartner }>(),
  'share/shareuserinfo/submitApplyToAuditFromSign': post({ id, signUrl: text }),

  // Memberships that schools give to their students
  'app/share/shareservicememberreceiveinfo/getShareMemberInfoById/:userId/:memberId': get().gives<{
    /** The link to share is `${forwardUrl}&linkId=${linkId}`. */
    shareMemberType: SharedMembership & { linkId: number, places: number, forwardUrl: string }
    shareServiceMemberReceiveInfo: { friendHead: string, friendName: string, gmtCreate: string }[]
  }>(),
  // `from` is set in links of promoters (kol) and ambassadors (xyds), `linkId` in links of schools.
  'wx/common/authSchoolMemberNoCode/:userId/:memberId': post({ from: optional(text), linkId: optional(text) })
    .gives<OfferedMembership>()
    .inText(),
  ...aliases(
    [
      'wx/common/authMemberByTelFromSchool/:phone/:memberId/:userId/:linkId?',
      'wx/common/authMemberByWeixinInfoFromSchool/:phone/:memberId/:userId/:linkId?',
    ],
    post().gives<{ ifReceive: 0 | 1, token: string }>().inText(),
  ),

  /** `id` is that of the gift activity. */
  'wx/common/queryMemberDayByLinkId/:linkId': post().gives<{ id: number, memberDay: number }>().inText(),

  'share/shareuserinfo/getschoolLogoImg/:userId': post().gives<{ schoolLogoImg: string }>(),
  // This call is only used by clients outside this app.
  'wx/common/checkIfRepeatReceiveSchoolMember/:memberId/:phone/:userId/:linkId?': post().gives<{ ifReceive: 0 | 1 }>().inText(),
}
export default schoolCalls

declare module '.' {
  interface Calls extends All<typeof schoolCalls> {}
}
