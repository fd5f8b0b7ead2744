import type { All } from '.'
import type { CodePath } from '../people/codeRequests'
import type { Friend, MywelfareAddress, ShownActivity, Stored, TutorInfo, User, UserHomepage, UserJobInfo, WechatUser, WholeProfile } from '../records'
import type { OfferedMembership } from './schools'
import { changesOf, code, each, eitherWay, flag, get, id, list, longText, number, object, oneOf, optional, post, text, textUpTo, yes } from '.'
import { codeRequests } from '../people/codeRequests'
import { profileEducations } from '../people/communityProfile'

/** What the account says of its owner: each page sends the fields that it changes. */
const ofUser = {
  userName: optional(text),
  userEnglishName: optional(text),
  nickName: optional(text),
  headImg: optional(text),
  gender: optional(code),
  birthday: optional(text),
  hometown: optional(text),
  schoolName: optional(text),
  targetIndustry: optional(text),
  targetJob: optional(text),
  website: optional(text),
  graduationYear: optional(text),
  educationBackground: optional(text),
  jobState: optional(code),
  personalAdvantage: optional(longText),
  ifReadConvention: optional(flag),
  ifCampusPush: optional(flag),
  followIndustry: optional(number),
  cvPrivacy: optional(flag),
  ifRecommend: optional(number),
  bindingWechat: optional(number),
}

/** The same for the community, with the ways to reach them. */
const ofProfile = {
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

/** Which link and which channel brought a new user. */
const origin = { shareLinkId: optional(id), channelId: optional(textUpTo(50)) }

/** Who has come by WeChat: signed in, or with a code to register with. */
interface WechatVisitor {
  ifRegister: boolean
  wxMpUser: WechatUser
  token?: string
  userDesId?: string
  wxCode?: string
}
/** Signed in by a friend's invitation, with the id that the new user's own invitations carry. */
interface Invited { token: string, userDesId: string }

/** A number with the code that was sent to it. */
const proven = { tel: text, smsCode: text }

/** Why somebody closes their account. */
const reason = { cancelReason: optional(number), feedbackContent: text, feedbackUrl: optional(text) }

/** An account as its owner gets it, with the number of their resumes in Chinese and in English. */
interface Account {
  langChn: number
  langEng: number
  user: User
  userDesId: string
  userJobInfo: UserJobInfo | null
  userHomepageVo: UserHomepage
  /** Whether a translated resume has its sentences translated, too. */
  ifTransText?: boolean
}

const peopleCalls = {
  // Codes, whatever they are good for
  ...each(
    Object.keys(codeRequests) as CodePath[],
    eitherWay({ tel: optional(text), email: optional(text), captchaVerification: optional(text) }).gives<{
      success: boolean
    }>(),
  ),
  'app/user/signOut': post(),
  'app/user/loginOnDevice': post().gives<{ token: string }>(),

  // The account
  ...each(['app/user/updateUserInfo', 'app/user/updateUserInfoById'], post(ofUser)),

  // Addresses
  'app/mywelfareaddress/selectAddressByUserId': post({ ifSelect: flag }).gives<{ list: MywelfareAddress[] }>(),
  'app/mywelfareaddress/info/:id': get().gives<{ entity: MywelfareAddress }>(),
  'app/mywelfareaddress/save': post({ ...address, begun: optional(text) }).gives<{ mywelfareAddress: MywelfareAddress }>(),
  'app/mywelfareaddress/update': post({ id, ...changesOf(address) }),
  'app/mywelfareaddress/chooseSelectAddress': post({ id }),
  'app/mywelfareaddress/delete/:id': get(),

  // Leaving
  'app/user/cancellationrecord/conditions': get().gives<{
    punishFlag: boolean
    bindFlag: boolean
    balanceFlag: boolean
    enterpriseFlag: boolean
    tutorFlag: boolean
    /** What is left in the purse, in yuan, what of it can't be paid out yet, and how many payouts are under way. */
    balance: number
    frozen: number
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

  // The profile in the community
  'app/user/userhomepage/judgeIfPerfectHomePage': get().gives<{ ifPerfectHomePage: boolean }>(),
  'app/user/userhomepage/getUserHomepageInfo': get().gives<{ userHomepage: WholeProfile }>(),
  'app/user/userhomepage/update': post(ofProfile),

  // Phone, mail and password
  /** With `ifResumes` resumes that name the former one name the new one, too. `friendId` is whose link led here. */
  'user/login/userBindingPhone': post({ id, ...proven, friendId: optional(text), ifResumes: optional(yes) }),
  'user/login/userBindingEmail': post({ id, email: text, verificationCode: text, ifResumes: optional(yes) }),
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
  /** The same for those who can't see a picture: which of the words are of a kind? */
  'app/common/captcha/words': get().gives<{ id: string, kind: string, words: string[] }>(),
  'app/common/captcha/check': post({ id: text, left: optional(number), words: optional(list(text)) }).gives<{ captchaVerification: string }>(),
  'app/login': post({ tel: optional(textUpTo(254)), email: optional(textUpTo(254)), pwd: text }).gives<{
    token: string
  }>(),
  'app/user/userRegisterByPhone': post({ ...proven, ...origin, pwd: text }).gives<{ token: string }>(),
  'wx/common/inviteRegisterByTelAndCode': post({ ...proven, friendId: text }).gives<Invited>(),
  /** Of an official account also its id, and WeChat's page on which people say who they are. */
  'app/common/checkIfShowWechatLogin': get().gives<{ ifShow: boolean, appId?: string, authorizePage?: string }>(),
  'common/supportMessage': post({ content: text, contact: text }),
  'wx/common/localIdentities': get().gives<{ list: WechatUser[] }>(),
  'wx/common/localAuthorize': post({ openid: text }).gives<{ wxCode: string }>(),
  /** With a code that WeChat has given silently: this browser keeps who uses it, as WeChat Pay asks for that. */
  'wx/common/keepOpenid': post({ code: text }).gives<{ openid: string }>(),
  /** With it the page at `url` may use what WeChat's own browser can do. */
  'wx/common/createJsapiSignature/:appId': eitherWay({ url: text }).gives<{
    appId: string
    timestamp: number
    nonceStr: string
    signature: string
  }>(),
  'app/user/checkAppUserByUnionid': eitherWay({ code: text, ...origin }).gives<{ token: string, user: User }>(),
  'wx/common/checkWechatUserIsRegister': post({ code: text }).gives<WechatVisitor>(),
  'app/user/bindPhoneByWeixinInfo': post({ ...proven, password: text }),
  'wx/common/bindPhoneRegisterByWeixinInfo': post({ ...proven, password: text, code: text, remark: id }).gives<{
    token: string
  }>(),
  'wx/common/skipBindPhoneRegisterByWeixinInfo': post({ code: text, remark: id }).gives<{ token: string }>(),
  'app/user/bindAppUnionidUserByApply': post({ code: text }),
  ...each(
    ['app/user/getUserInfo', 'app/user/getUserAndJobInfo', 'app/user/getUserBasicInfo'],
    get().gives<Account>(),
  ),
  'app/user/getUserAndAiPointInfo': get().gives<Account & { generateJobNum: number }>(),
  ...each(
    ['app/user/userLoginByPhone', 'app/user/userLoginAndRegisterByPhone', 'user/login/userH5RegisterByPhone'],
    eitherWay({ ...proven, ...origin }).gives<{ token: string }>(),
  ),

  // Only callers outside this app send these.
  'wx/login/getAmbassadorShareFriendsRegEwm': get({ shareUserId: text }).gives<{ imgName: string }>(),
  'app/user/userhomepage/getUserInfoAndHomepage': get().gives<{ user: User, userHomepageVo: UserHomepage }>(),
  'app/user/verifyCaptcha': get({ emailCode: text }).gives<{ ifVerify: boolean }>(),
  'app/user/getVerificationCodeFlag': get({ code: text }).gives<{ codeFlag: boolean }>(),
  'app/recruitment/recruitmentcompany/getCompanyInfoByUserId': get().gives<{
    userRecruitmentCompany: { userId: number, reviewStatus: number } | null
  }>(),
  'wx/common/inviteRegisterByWeixinInfoAndTel': post({ ...proven, friendId: text, code: text }).gives<Invited>(),
  'wx/common/inviteRegisterByTel/:tel/:friend?': post().gives<Invited>().inText(),
  'wx/common/inviteRegisterByWeixinInfo/:tel/:friend?': post({ code: text }).gives<Invited>().inText(),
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
