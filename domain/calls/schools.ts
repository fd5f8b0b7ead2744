import type { All } from '.'
import type { PartnerSchool, SchoolStudent } from '../records'
import type { ShownCertificate } from '../schools/certificates'
import type { HandedIn, LinkField, ShareLink } from '../schools/links'
import type { SchoolPartner } from '../schools/partners'
import { code, each, eitherWay, get, id, optional, post, text, textUpTo } from '.'

type ShownSchool = Pick<PartnerSchool, 'schoolName' | 'schoolAbbr' | 'motto'> & { schoolId: number }
/**
 * How a student's sign-in goes on: 0 and 10 they are in, 20 and 21 a phone is bound next, -1 they choose a password
 * first, on this device. `ifReceive`: this year's membership from the school has just come; `ifReceiveOver`: the school
 * has none left.
 */
interface SignInStep {
  code: 0 | 10 | 20 | 21 | -1
  msg?: string
  token?: string
  ifReceive?: boolean
  ifReceiveOver?: boolean
  provenStudent?: string
}

const student = { schoolId: id, studentId: textUpTo(30) }
const word = textUpTo(50)

/** A membership that somebody passes on by a link, with its pictures below `FILE_URL`. `school` is whose gift it is. */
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

/** `userName`, `nickName` and `tel` are where a name for its teacher is looked for, in this order. */
export interface ShownLink extends Omit<ShareLink, 'mailbox'> {
  nickName: string
  tel: string
  folderId: number
  folderUrl: string
  /** The picture that it is shared with, below `CDN_FILE_URL`. */
  imgUrl: string
}

/** What a student hands in beside the resume. */
const handedIn = {
  name: word,
  phone: word,
  email: textUpTo(100),
  schoolName: word,
  studentId: word,
  className: word,
  startYear: word,
  profession: word,
  industryTarget: word,
  jobTarget: word,
  jobAddress: word,
  customInfo: textUpTo(100),
} satisfies Record<LinkField, unknown>

const schoolCalls = {
  // Students sign in with the number that their school has given them
  'school/schregistrationinfo/getSchoolInfoBySchoolAbbrNoLogin': get({ schoolAbbr: word }).gives<{ schRegistrationInfo: ShownSchool | null }>(),
  'school/schregistrationinfo/getSchoolListByKeyword/:text?': get().gives<{ list: { id: number, value: string }[] }>(),
  'app/sch/checkSchIfCooperation': get({ schoolId: id }).gives<{ ifCooperate: boolean, schRegistrationInfo: ShownSchool | null }>(),
  'app/sch/checkSchStudentInfo': post({ ...student, pwd: word }).gives<SignInStep>(),
  'app/sch/resetInitialPwd': post({ studentId: student.studentId, newPwd: word, reNewPwd: word }),
  'app/sch/studentLoginBindPhone': post({ ...student, phone: word, smsCode: word }).gives<SignInStep>(),

  // Teachers collect resumes
  'app/sch/getShareLinkInfoById/:linkShareId': get().gives<{ schoolInfo: ShownSchool | null, shareLinkEntity: ShownLink }>(),
  'app/sch/checkWithinTheRangeFromShareCv': get({ linkShareId: id }).gives<{
    ifInRange: boolean
    ifSubmit: boolean
    schStudentInfo: Partial<SchoolStudent> & { schoolName?: string }
  }>(),
  'app/getCvBasicInfoByResumeId/:resumeId': get().gives<{ cvBasicEntity: { name: string, phone: string, email: string } }>(),
  ...each(
    ['school/schsharecv/save', 'app/share/sharecv/save'],
    post({ cvId: id, shareLinkId: id, folderId: id, folderUrl: text, receiverId: id, ...handedIn }),
  ),
  'app/share/sharelink/getShareLinkInfoById/:id': get().gives<{
    shareLinkEntity: ShownLink & { shareCvList: Pick<HandedIn, 'id' | 'name' | 'phone' | 'className' | 'gmtCreate' | 'url'>[] }
  }>(),
  'app/share/sharecv/sendBack': post({ id }),

  // Whoever doubts a certificate
  'common/certcertification/searchCertInfoByCertId': eitherWay({ idCard: word, certId: word }).gives<{ certCertification: ShownCertificate | null }>(),
  'common/certcertification/queryCertInfoByCertId': get({ certId: word }).gives<{ certCertification: ShownCertificate | null }>(),

  // Somebody of a school works with us
  'app/shareUserInfo/getShareUserInfoV2': get().gives<{ shareUserInfo: SchoolPartner | null, userInfo: { tel: string, userDesId: string } }>(),
  'app/shareUserInfo/submitApplyToSign': post({
    name: word,
    school: word,
    department: word,
    departmentNature: code,
    departmentNatureDesc: textUpTo(100),
    post: word,
    workNumber: word,
    phone: word,
    email: textUpTo(100),
    useNum: word,
    city: word,
    certificate: text,
  }).gives<{ id: number }>(),
  'share/shareuserinfo/getApplyInfoById/:id': get().gives<{ shareUserInfo: SchoolPartner }>(),
  'share/shareuserinfo/submitApplyToAuditFromSign': post({ id, signUrl: text }),

  // Memberships that schools give
  'app/share/shareservicememberreceiveinfo/getShareMemberInfoById/:userId/:memberId': get().gives<{
    /** The link is `forwardUrl` with "&linkId=" and its id. */
    shareMemberType: SharedMembership & { linkId: number, places: number, forwardUrl: string }
    shareServiceMemberReceiveInfo: { friendHead: string, friendName: string, gmtCreate: string }[]
  }>(),
  // Links of promoters and ambassadors say as what they pass it on, those of schools which of theirs it is.
  'wx/common/authSchoolMemberNoCode/:userId/:memberId': post({ from: optional(text), linkId: optional(text) })
    .gives<OfferedMembership>()
    .inText(),
  ...each(
    [
      'wx/common/authMemberByTelFromSchool/:phone/:memberId/:userId/:linkId?',
      'wx/common/authMemberByWeixinInfoFromSchool/:phone/:memberId/:userId/:linkId?',
    ],
    post().gives<{ ifReceive: 0 | 1, token: string }>().inText(),
  ),

  /** `id` is the gift's. */
  'wx/common/queryMemberDayByLinkId/:linkId': post().gives<{ id: number, memberDay: number }>().inText(),

  // Only callers outside this app send these.
  'share/shareuserinfo/getschoolLogoImg/:userId': post().gives<{ schoolLogoImg: string }>(),
  'wx/common/checkIfRepeatReceiveSchoolMember/:memberId/:phone/:userId/:linkId?': post().gives<{ ifReceive: 0 | 1 }>().inText(),
}
export default schoolCalls

declare module '.' {
  interface Calls extends All<typeof schoolCalls> {}
}
