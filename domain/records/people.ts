import type { Stored } from './stored'

export type Flag = 0 | 1

/** The account. Fields that hold a secret never leave the server. */
export interface User extends Stored {
  /** The public id for links and codes: never show `id` to others. */
  userDesId: string
  tel: string
  email: string
  /** Told to the app only as "set" or "". */
  pwd: string
  userName: string
  userEnglishName: string
  nickName: string
  /** Path below `FILE_URL`. */
  headImg: string
  /** 1 male, 2 female. */
  gender: number | ''
  birthday: string
  hometown: string
  schoolName: string
  targetIndustry: string
  targetJob: string
  website: string
  graduationYear: string
  /** "2" to "6", see `domain/people/profileText`. */
  educationBackground: string
  /** Rich text. */
  personalAdvantage: string
  jobState: number | ''
  /** Worked out from `gmtEnd` whenever the user is read, as is the one for courses. */
  ifMember: Flag
  gmtEnd: string
  ifLifeMember: Flag
  ifCourseMember: Flag
  gmtEndCourse: string
  /** AI points left. */
  aiRefuelNum: number
  personalityNum: number
  /** Resume imports left to a non-member. */
  importNum: number
  askQuestionNum: number
  ifKol: Flag
  ifTutor: Flag
  ifSchool: 0 | 1 | 2
  onlineCvId: number
  /** 1 recommended to employers, -1 not, 0 not complete enough to be. */
  ifRecommend: 1 | -1 | 0
  cvPrivacy: Flag
  ifSetDefaultCv: 0 | 1 | 2 | 3
  ifCampusPush: Flag
  followIndustry: number
  bindingWechat: Flag
  customerServiceWechat: number
  ifReadConvention: Flag
  shareLinkId: number
  channelId: string
  /** 0, or -2 once the account is cancelled. */
  deleteFlag: number
}

/** What an inviter sees of a friend. */
export type Friend = Pick<User, 'id' | 'headImg' | 'userName' | 'tel'>

/** What the user looks for. Lists are names joined by ",", with their ids in the same order beside them. */
export interface UserJobInfo extends Stored {
  userId: number
  /** 1 student, 2 working. */
  identityType: number | ''
  /** 1 full time, 2 internship, 3 part time, 4 graduate job. */
  jobType: number | ''
  sex: number | ''
  step: number | ''
  schoolName: string
  preferenceCity: string
  preferenceCityId: string
  preferenceIndustry: string
  preferenceIndustryId: string
  preferenceJob: string
  preferenceJobId: string
  jobState: number | ''
  toWorkDate: string
  minSalary: string
  maxSalary: string
  onceAWeek: number | ''
  internshipStart: string
  internshipEnd: string
  ifPushByEmail: boolean
  ifPushByWechat: boolean
  ifCampusPush: Flag
  ifCampusPushEmail: Flag
  /** "0" all, "" none, else ids joined by ",". */
  followIndustry: string
  /** The newcomer's coupons were given. */
  ifReceiveGift: Flag
}

/** Who somebody is at the provider of the WeChat sign-in. */
export interface WechatUser { openid: string, unionId: string, nickname: string, headImgUrl: string }

/** Where goods are sent to. */
export interface MywelfareAddress extends Stored {
  userId: number
  name: string
  tel: string
  /** The city. */
  address: string
  addressDetail: string
  /** 1 on the user's default address. */
  ifSelect: Flag
  /** The id under which it began on its owner's device: however often that is sent, it is one. */
  begun?: string
}

/** What a feedback can be about, in the order offered. */
export const feedbackTypes = [
  { id: 0, name: '问题缺陷' },
  { id: 1, name: '简历功能' },
  { id: 2, name: '会员功能' },
  { id: 3, name: '导师辅导' },
  { id: 4, name: '建议意见' },
  { id: 9, name: '其他功能' },
  { id: 5, name: '投诉举报' },
]

/** Why somebody closes their account, in the order offered; records count from 1. */
export const leavingReasons = ['这是多余的账号', '产品体验差', '安全/隐私顾虑', '其他']
