import type { Stored } from './stored'

export type Flag = 0 | 1

/**
 * Whether an online resume is recommended to employers. `notStarted`: its owner hasn't asked for recommendations yet,
 * which require a complete online resume.
 */
export const recommendationStates = { notStarted: 0, on: 1, off: -1 } as const

/** The account. Fields that hold a secret never leave the server. */
export interface User extends Stored {
  /** The public id for links and codes: never show `id` to others. */
  userDesId: string
  tel: string
  email: string
  /** The hash of the password. The app only receives "set" or "". */
  pwd: string
  userName: string
  userEnglishName: string
  nickName: string
  /** Path below `FILE_URL`. */
  headImg: string
  /** 1: male, 2: female. */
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
  /** When the user can begin a new job: a key of the options from `jobStatesFor`. */
  jobState: number | ''
  /**
   * Computed from `gmtEnd` whenever the server reads the user. In the same way, `ifCourseMember` follows from
   * `gmtEndCourse`.
   */
  ifMember: Flag
  gmtEnd: string
  ifLifeMember: Flag
  ifCourseMember: Flag
  gmtEndCourse: string
  /** The balance of AI points. */
  aiRefuelNum: number
  /** How many reports of personality tests a lifetime member can still get for free. */
  personalityNum: number
  /** The remaining resume imports of a non-member. */
  importNum: number
  /** How many questions the user has asked in the community. Users without a membership can only ask one. */
  askQuestionNum: number
  /** 1: the user is an approved promoter. */
  ifKol: Flag
  /** 1: the user sells services as a tutor. */
  ifTutor: Flag
  /**
   * 2: the account is linked to a student number of a partner school, 0: it isn't. 1 would mean that the user can't
   * submit the tests that such schools ask for, but the server never returns 1.
   */
  ifSchool: 0 | 1 | 2
  onlineCvId: number
  /** Whether the online resume is recommended to employers. */
  ifRecommend: typeof recommendationStates[keyof typeof recommendationStates]
  /** 1: others may use the resumes that the user shares as templates. */
  cvPrivacy: Flag
  /** Always 0. Only the list of resumes returns the real value, see `resumeLock`. */
  ifSetDefaultCv: 0 | 1 | 2 | 3
  /** Not used, like `followIndustry`: subscriptions are stored in `UserJobInfo`. */
  ifCampusPush: Flag
  followIndustry: number
  bindingWechat: Flag
  /** The staff member who advises this member: an index of `operator.advisers`, or 0 for none. */
  customerServiceWechat: number
  /** 1: the user has agreed to the rules of the community. */
  ifReadConvention: Flag
  /** The id of the user whose shared link led this user to the app; 0 for none. */
  shareLinkId: number
  /** The marketing channel by which the user came to the app, or ''. */
  channelId: string
  /** `closedFlag` if the account is closed, otherwise 0. */
  deleteFlag: number
}

/** What users see of the friends whom they have invited. */
export type Friend = Pick<User, 'id' | 'headImg' | 'userName' | 'tel'>

/**
 * The job that a user is looking for. Lists are names joined by ","; the field with "Id" has their ids in the same
 * order.
 */
export interface UserJobInfo extends Stored {
  userId: number
  /** 1: student, 2: employed. */
  identityType: number | ''
  /** 1: full time, 2: internship, 3: part time, 4: graduate job. */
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
  /** When the user can begin a new job: a key of the options from `jobStatesFor`. */
  jobState: number | ''
  /** The month in which the user can begin a new job. */
  toWorkDate: string
  minSalary: string
  maxSalary: string
  /** How many days a week an intern can work. */
  onceAWeek: number | ''
  internshipStart: string
  internshipEnd: string
  /** Whether the user is told about suitable positions by mail. */
  ifPushByEmail: boolean
  /** Whether the user is told about suitable positions by WeChat. */
  ifPushByWechat: boolean
  /** 1: the user is told about new campus recruitments by WeChat. */
  ifCampusPush: Flag
  /** 1: the user is told about new campus recruitments by mail. */
  ifCampusPushEmail: Flag
  /** "0": all, "": none, otherwise ids joined by ",". */
  followIndustry: string
  /** 1 if the user has received the welcome gift: coupons for new users. */
  ifReceiveGift: Flag
}

/** A user's WeChat account. */
export interface WechatUser { openid: string, unionId: string, nickname: string, headImgUrl: string }

/** A delivery address. */
export interface MywelfareAddress extends Stored {
  userId: number
  name: string
  tel: string
  /** The city of the address. Street and house number are in `addressDetail`. */
  address: string
  addressDetail: string
  /** 1 for the user's default address. */
  ifSelect: Flag
  /** Idempotency key from the user's device: a repeated request doesn't create a second address. */
  begun?: string
}

/** The subjects of feedback, in the order in which they are offered. */
export const feedbackTypes = [
  { id: 0, name: '问题缺陷' },
  { id: 1, name: '简历功能' },
  { id: 2, name: '会员功能' },
  { id: 3, name: '导师辅导' },
  { id: 4, name: '建议意见' },
  { id: 9, name: '其他功能' },
  { id: 5, name: '投诉举报' },
]

/** Reasons for closing an account, in the order in which they are offered. Records store the position, from 1. */
export const leavingReasons = ['这是多余的账号', '产品体验差', '安全/隐私顾虑', '其他']
