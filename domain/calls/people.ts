import type { All } from '.'
import type { CodePath } from '../people/codeRequests'
import type { Friend, MywelfareAddress, ShownActivity, Stored, TutorInfo, User, UserHomepage, UserJobInfo, WechatUser, WholeProfile } from '../records'
import type { OfferedMembership } from './schools'
import {
  aliases,
  bool,
  changesOf,
  flag,
  get,
  id,
  idempotencyKey,
  list,
  longText,
  number,
  numberOrEmpty,
  object,
  oneOf,
  optional,
  post,
  severalMethods,
  text,
  textUpTo,
} from '.'
import { codeRequests } from '../people/codeRequests'
import { profileEducations } from '../people/communityProfile'

/** Fields of the account. Each page only sends those that it changes. */
const accountFields = {
  userName: optional(text),
  userEnglishName: optional(text),
  nickName: optional(text),
  headImg: optional(text),
  gender: optional(numberOrEmpty),
  birthday: optional(text),
  hometown: optional(text),
  schoolName: optional(text),
  targetIndustry: optional(text),
  targetJob: optional(text),
  website: optional(text),
  graduationYear: optional(text),
  educationBackground: optional(text),
  jobState: optional(numberOrEmpty),
  personalAdvantage: optional(longText),
  ifReadConvention: optional(flag),
  ifCampusPush: optional(flag),
  followIndustry: optional(number),
  cvPrivacy: optional(flag),
  ifRecommend: optional(number),
  bindingWechat: optional(number),
}

/** Fields of the community profile, with the user's contacts. */
const profileFields = {
  name: optional(text),
  introduction: optional(text),
  headImg: optional(text),
  backgroundUrlApp: optional(text),
  gender: optional(oneOf<1 | 2 | ''>(1, 2, '')),
  nowCityName: optional(text),
  nowCompany: optional(text),
  nowJob: optional(text),
  schoolName: optional(text),
  educationBackground: optional(oneOf('', ...Object.keys(profileEducations))),
  userHomepagePrivacy: optional(object({
    tel: optional(text),
    email: optional(text),
    wechat: optional(text),
    ifShowTel: optional(flag),
    ifShowEmail: optional(flag),
    ifShowWechat: optional(flag),
  })),
}

const address = { name: textUpTo(200), tel: textUpTo(200), address: textUpTo(200), addressDetail: textUpTo(200) }

/** The share link and the marketing channel that brought a new user. */
const origin = { shareLinkId: optional(id), channelId: optional(textUpTo(50)) }

/** A user who was identified by WeChat: signed in, or with a code for registering. */
interface WechatVisitor {
  ifRegister: boolean
  wxMpUser: WechatUser
  token?: string
  userDesId?: string
  wxCode?: string
}
/** A user who registered by a friend's invitation. `userDesId` identifies them in their own invitation links. */
interface InvitedUser { token: string, userDesId: string }

/** A phone number with the code that was sent to it. */
const verifiedPhone = { tel: text, smsCode: text }

/** Why the user closes their account. */
const reason = { cancelReason: optional(number), feedbackContent: text, feedbackUrl: optional(text) }

/** The account for its owner, with the numbers of their Chinese and English resumes. */
interface Account {
  langChn: number
  langEng: number
  user: User
  userDesId: string
  userJobInfo: UserJobInfo | null
  userHomepageVo: UserHomepage
  /** Whether translating a resume includes whole sentences. */
  ifTransText?: boolean
}

const peopleCalls = {
  // Verification codes
  ...aliases(
    Object.keys(codeRequests) as CodePath[],
    severalMethods({ tel: optional(text), email: optional(text), captchaVerification: optional(text) }).gives<{
      success: boolean
    }>(),
  ),
  'app/user/signOut': post(),
  'app/user/loginOnDevice': post().gives<{ token: string }>(),

  // The account
  ...aliases(['app/user/updateUserInfo', 'app/user/updateUserInfoById'], post(accountFields)),

  // Addresses
  'app/mywelfareaddress/selectAddressByUserId': post({ ifSelect: flag }).gives<{ list: MywelfareAddress[] }>(),
  'app/mywelfareaddress/info/:id': get().gives<{ entity: MywelfareAddress }>(),
  'app/mywelfareaddress/save': post({ ...address, begun: idempotencyKey }).gives<{ mywelfareAddress: MywelfareAddress }>(),
  'app/mywelfareaddress/update': post({ id, ...changesOf(address) }),
  'app/mywelfareaddress/chooseSelectAddress': post({ id }),
  'app/mywelfareaddress/delete/:id': get(),

  // Closing the account
  'app/user/cancellationrecord/conditions': get().gives<{
    punishFlag: boolean
    bindFlag: boolean
    balanceFlag: boolean
    enterpriseFlag: boolean
    tutorFlag: boolean
    /** The balance in yuan. */
    balance: number
    /** The part of the balance that can't be withdrawn yet, in yuan. */
    frozen: number
    /** The number of pending withdrawals. */
    payouts: number
  }>(),
  'app/user/cancellationrecord/save': post(reason),
  'app/user/logoutUser': post({ smsCode: text, givenUp: optional(number), ...reason }),

  // Feedback and invitations
  'app/common/feedbackinfo/save': post({
    feedbackType: optional(number),
    feedback: text,
    tel: text,
    email: text,
    feedbackImgList: list({ imgUrl: text }),
  }),
  'wx/login/getUserListById': get({ shareUserId: text }).gives<{ user: User, userList: (Friend & { ifUsed: boolean })[] }>(),
  'user/invitejobmember/getInviteUserListById': post({ inviteUserId: id }).gives<{ inviteJobMemberList: Friend[] }>(),
  'weapp/user/v2/getInviteRegisterWeappEwm': get({ shareUserId: text }).gives<{ shareImg: string }>(),
  'recruitment/campusrecruitment/queryCampusStatisticalData': get().gives<{
    campusRecruitment: { companyNum: number, positionNum: number }
  }>(),
  'tutor/tutorinfo/v2/getTutorHomepagePosterV2': get({
    tutorId: id,
    shareId: optional(text),
    posterType: optional(number),
  }).gives<{ posterUrl: string }>(),

  // Community profile
  'app/user/userhomepage/judgeIfPerfectHomePage': get().gives<{ ifPerfectHomePage: boolean }>(),
  'app/user/userhomepage/getUserHomepageInfo': get().gives<{ userHomepage: WholeProfile }>(),
  'app/user/userhomepage/update': post(profileFields),

  // Phone number, mail address and password
  /** `ifResumes` also updates the old number or address in the user's resumes. `friendId` is the inviter. */
  'user/login/userBindingPhone': post({ id, ...verifiedPhone, friendId: optional(text), ifResumes: optional(bool) }),
  'user/login/userBindingEmail': post({ id, email: text, verificationCode: text, ifResumes: optional(bool) }),
  'user/login/validationPhone': post({ smsCode: text }).gives<{ data: boolean }>(),
  'app/tutor/tutorinfo/getTutorMainInfo': get().gives<{ tutorInfo: TutorInfo | null }>(),
  'user/login/setUserPwdApp': post({ smsCode: optional(text), newPwd: text, reNewPwd: text }),
  'user/login/resetUserPwdByOldPwdApp': post({ pwd: text, newPwd: text, reNewPwd: text }),

  // Signing in
  'app/common/getVeltoConfigInfo': get().gives<{
    veltoConfig: (Stored & { appVersionCode: number }) | { appVersionCode: number }
  }>(),
  'app/common/captcha': get().gives<{
    id: string
    picture: string
    piece: string
    width: number
    height: number
    size: number
    top: number
  }>(),
  /** A puzzle for users who can't see pictures: they select all words of one kind, such as fruit. */
  'app/common/captcha/words': get().gives<{ id: string, kind: string, words: string[] }>(),
  'app/common/captcha/check': post({ id: text, left: optional(number), words: optional(list(text)) }).gives<{ captchaVerification: string }>(),
  'app/login': post({ tel: optional(textUpTo(254)), email: optional(textUpTo(254)), pwd: text }).gives<{
    token: string
  }>(),
  'app/user/userRegisterByPhone': post({ ...verifiedPhone, ...origin, pwd: text }).gives<{ token: string }>(),
  'wx/common/inviteRegisterByTelAndCode': post({ ...verifiedPhone, friendId: text }).gives<InvitedUser>(),
  /**
   * Whether to offer signing in by WeChat. If an official account is configured, also its id and the page of WeChat on
   * which users allow the sign-in.
   */
  'app/common/checkIfShowWechatLogin': get().gives<{ ifShow: boolean, appId?: string, authorizePage?: string }>(),
  'common/supportMessage': post({ content: text, contact: text }),
  'wx/common/localIdentities': get().gives<{ list: WechatUser[] }>(),
  'wx/common/localAuthorize': post({ openid: text }).gives<{ wxCode: string }>(),
  /** Stores the WeChat user's id for this browser, as WeChat Pay needs it. The user needn't agree to get the `code`. */
  'wx/common/keepOpenid': post({ code: text }).gives<{ openid: string }>(),
  /** Lets the page at `url` use functions of WeChat's own browser. */
  'wx/common/createJsapiSignature/:appId': severalMethods({ url: text }).gives<{
    appId: string
    timestamp: number
    nonceStr: string
    signature: string
  }>(),
  'app/user/checkAppUserByUnionid': severalMethods({ code: text, ...origin }).gives<{ token: string, user: User }>(),
  'wx/common/checkWechatUserIsRegister': post({ code: text }).gives<WechatVisitor>(),
  'app/user/bindPhoneByWeixinInfo': post({ ...verifiedPhone, password: text }),
  'wx/common/bindPhoneRegisterByWeixinInfo': post({ ...verifiedPhone, password: text, code: text, remark: id }).gives<{
    token: string
  }>(),
  'wx/common/skipBindPhoneRegisterByWeixinInfo': post({ code: text, remark: id }).gives<{ token: string }>(),
  'app/user/bindAppUnionidUserByApply': post({ code: text }),
  ...aliases(
    ['app/user/getUserInfo', 'app/user/getUserAndJobInfo', 'app/user/getUserBasicInfo'],
    get().gives<Account>(),
  ),
  'app/user/getUserAndAiPointInfo': get().gives<Account & { generateJobNum: number }>(),
  ...aliases(
    ['app/user/userLoginByPhone', 'app/user/userLoginAndRegisterByPhone', 'user/login/userH5RegisterByPhone'],
    severalMethods({ ...verifiedPhone, ...origin }).gives<{ token: string }>(),
  ),

  // These calls are only used by clients outside this app.
  'wx/login/getAmbassadorShareFriendsRegEwm': get({ shareUserId: text }).gives<{ imgName: string }>(),
  'app/user/userhomepage/getUserInfoAndHomepage': get().gives<{ user: User, userHomepageVo: UserHomepage }>(),
  'app/user/verifyCaptcha': get({ emailCode: text }).gives<{ ifVerify: boolean }>(),
  'app/user/getVerificationCodeFlag': get({ code: text }).gives<{ codeFlag: boolean }>(),
  'app/recruitment/recruitmentcompany/getCompanyInfoByUserId': get().gives<{
    userRecruitmentCompany: { userId: number, reviewStatus: number } | null
  }>(),
  'wx/common/inviteRegisterByWeixinInfoAndTel': post({ ...verifiedPhone, friendId: text, code: text }).gives<InvitedUser>(),
  'wx/common/inviteRegisterByTel/:tel/:friend?': post().gives<InvitedUser>().inText(),
  'wx/common/inviteRegisterByWeixinInfo/:tel/:friend?': post({ code: text }).gives<InvitedUser>().inText(),
  'wx/common/authWechatInfoIfRegisterByCode/:code': post().gives<WechatVisitor>(),
  'wx/common/authMemberWechatInfo/:userId/:code': post().gives<WechatVisitor>().inText(),
  'wx/common/authMember/:id/:code': post().gives<WechatVisitor & { activityMemberEntity: ShownActivity }>().inText(),
  'wx/common/authCoupons/:id/:code': post().gives<WechatVisitor & { activityCouponsEntity: ShownActivity }>().inText(),
  'wx/common/authSchoolMember/:userId/:memberId/:code': post().gives<WechatVisitor & OfferedMembership>().inText(),
}
export default peopleCalls

declare module '.' {
  interface Calls extends All<typeof peopleCalls> {}
}
