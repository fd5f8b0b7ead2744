/*
 * Gives the reply shape of the calls about the user as a person: signing in and out, binding a
 * phone or WeChat, captchas, addresses, profile, invitations and closing the account. Calls that
 * sign a user in return a `token`, while those that change data mostly return `void`. The paths
 * that request a code are not listed here but come from `CodePath`, so that the list of them is
 * kept in one place. `User` and `UserHomepage` recur across the entries, which spreads a change to
 * either record widely.
 */
import type { CodePath } from '../people/codeRequests'
import type { Friend, MywelfareAddress, Stored, TutorInfo, User, UserHomepage, UserJobInfo, WechatUser, WholeProfile } from '../records'

/**
 * Extending the record gives every path in `CodePath` a `void` reply, so a new one needs no entry
 * here. `getUserInfo`, `getUserAndJobInfo` and `getUserBasicInfo` promise the same fields, and
 * `getUserAndAiPointInfo` adds `generateJobNum`; keep the four in step. `userJobInfo` can be null
 * in each of them. In `getVeltoConfigInfo` just `appVersionCode` can be read without first telling
 * the two forms apart. The WeChat checks require `token` to be a string even when `ifRegister` is
 * false, so test the flag and not whether the field is there.
 */
export interface PeopleAnswers extends Record<CodePath, void> {
  'app/user/signOut': void
  'app/user/updateUserInfo': void
  'app/user/updateUserInfoById': void
  'app/mywelfareaddress/selectAddressByUserId': { list: MywelfareAddress[] }
  'app/mywelfareaddress/info/:id': { entity: MywelfareAddress }
  'app/mywelfareaddress/save': { mywelfareAddress: MywelfareAddress }
  'app/mywelfareaddress/update': void
  'app/mywelfareaddress/chooseSelectAddress': void
  'app/mywelfareaddress/delete/:id': void
  'app/user/cancellationrecord/conditions': { punishFlag: boolean, bindFlag: boolean, balanceFlag: boolean, enterpriseFlag: boolean, tutorFlag: boolean }
  'app/user/logoutUser': void
  'app/common/feedbackinfo/save': void
  'wx/login/getUserListById': { user: User, userList: Friend[] }
  'user/invitejobmember/getInviteUserListById': { inviteJobMemberList: Friend[] }
  'weapp/user/v2/getInviteRegisterWeappEwm': { shareImg: string }
  'recruitment/campusrecruitment/queryCampusStatisticalData': { campusRecruitment: { companyNum: number, positionNum: number } }
  'tutor/tutorinfo/v2/getTutorHomepagePosterV2': { posterUrl: string }
  'app/user/userhomepage/judgeIfPerfectHomePage': { ifPerfectHomePage: boolean }
  'app/user/userhomepage/getUserHomepageInfo': { userHomepage: WholeProfile }
  'app/user/userhomepage/getUserInfoAndHomepage': { user: User, userHomepageVo: UserHomepage }
  'app/user/userhomepage/update': void
  'user/login/userBindingPhone': void
  'user/login/userBindingEmail': void
  'user/login/validationPhone': void
  'app/user/verifyCaptcha': { ifVerify: boolean }
  'app/user/getVerificationCodeFlag': { codeFlag: boolean }
  'app/recruitment/recruitmentcompany/getCompanyInfoByUserId': { userRecruitmentCompany: { userId: number, reviewStatus: number } | null }
  'app/tutor/tutorinfo/getTutorMainInfo': { tutorInfo: TutorInfo | null }
  'user/login/setUserPwdApp': void
  'user/login/resetUserPwdByOldPwdApp': void
  'app/common/getVeltoConfigInfo': { veltoConfig: (Stored & { appVersionCode: number }) | { appVersionCode: number } }
  'app/common/captcha': { id: string, picture: string, piece: string, width: number, height: number, size: number, top: number }
  'app/common/captcha/check': { captchaVerification: string }
  'app/login': { token: string }
  'app/user/userRegisterByPhone': { token: string }
  'wx/common/inviteRegisterByTelAndCode': { token: string }
  'common/supportMessage': void
  'wx/common/localIdentities': { list: WechatUser[] }
  'wx/common/localAuthorize': { wxCode: string }
  'app/user/checkAppUserByUnionid': { token: string, user: User }
  'wx/common/checkWechatUserIsRegister': { ifRegister: boolean, wxMpUser: WechatUser, token: string, wxCode?: string }
  'wx/common/authWechatInfoIfRegisterByCode/:code': { ifRegister: boolean, wxMpUser: WechatUser, token: string, wxCode?: string }
  'app/user/bindPhoneByWeixinInfo': void
  'wx/common/bindPhoneRegisterByWeixinInfo': { token: string }
  'wx/common/skipBindPhoneRegisterByWeixinInfo': { token: string }
  'app/user/bindAppUnionidUserByApply': void
  'app/user/getUserInfo': { langChn: number, langEng: number, user: User, userDesId: string, userJobInfo: UserJobInfo | null, userHomepageVo: UserHomepage }
  'app/user/getUserAndJobInfo': { langChn: number, langEng: number, user: User, userDesId: string, userJobInfo: UserJobInfo | null, userHomepageVo: UserHomepage }
  'app/user/getUserBasicInfo': { langChn: number, langEng: number, user: User, userDesId: string, userJobInfo: UserJobInfo | null, userHomepageVo: UserHomepage }
  'app/user/getUserAndAiPointInfo': { generateJobNum: number, langChn: number, langEng: number, user: User, userDesId: string, userJobInfo: UserJobInfo | null, userHomepageVo: UserHomepage }
  'app/user/userLoginByPhone': { token: string }
  'user/login/userH5RegisterByPhone': { token: string }
  'app/user/userLoginAndRegisterByPhone': { token: string }
}
