import type { Draft, Stored, User, UserJobInfo } from '@domain/records'
import type { Provides, Services } from '..'
import type { Records } from '../../store'
import { randomBytes } from 'node:crypto'
import { closedFlag } from '@domain/people/closedAccount'
import { promoterStates } from '@domain/promotion/promoters'
import { recommendationStates } from '@domain/records'
import { cityEntries } from '@domain/tables/cities'
import { tutorStates } from '@domain/tutors/tutorStates'
import { userKey } from '../../http/caller'
import { Refusal } from '../../refusals'
import { possibleLinkIds } from '../../utils/possibleLinkIds'

const newUser: Omit<User, keyof Stored | 'userDesId'> = {
  tel: '',
  email: '',
  pwd: '',
  userName: '',
  userEnglishName: '',
  nickName: '',
  headImg: '',
  gender: '',
  birthday: '',
  hometown: '',
  schoolName: '',
  targetIndustry: '',
  targetJob: '',
  website: '',
  graduationYear: '',
  educationBackground: '',
  personalAdvantage: '',
  jobState: '',
  ifMember: 0,
  gmtEnd: '',
  ifLifeMember: 0,
  ifCourseMember: 0,
  gmtEndCourse: '',
  aiRefuelNum: 0,
  personalityNum: 0,
  importNum: 1,
  askQuestionNum: 0,
  ifKol: 0,
  ifTutor: 0,
  ifSchool: 0,
  onlineCvId: 0,
  ifRecommend: recommendationStates.notStarted,
  cvPrivacy: 0,
  ifSetDefaultCv: 0,
  ifCampusPush: 0,
  followIndustry: 0,
  bindingWechat: 0,
  customerServiceWechat: 0,
  ifReadConvention: 0,
  shareLinkId: 0,
  channelId: '',
  deleteFlag: 0,
}

const newJobInfo: Draft<Omit<UserJobInfo, 'userId'> & Stored> = {
  identityType: '',
  jobType: '',
  sex: '',
  step: '',
  schoolName: '',
  preferenceCity: '',
  preferenceCityId: '',
  preferenceIndustry: '',
  preferenceIndustryId: '',
  preferenceJob: '',
  preferenceJobId: '',
  jobState: '',
  toWorkDate: '',
  minSalary: '',
  maxSalary: '',
  onceAWeek: '',
  internshipStart: '',
  internshipEnd: '',
  ifPushByEmail: false,
  ifPushByWechat: false,
  ifCampusPush: 0,
  ifCampusPushEmail: 0,
  followIndustry: '0',
  ifReceiveGift: 0,
}

declare module '../../store' {
  interface Kinds {
    user: User
    userJobInfo: UserJobInfo
  }
}

declare module '..' {
  interface Services { users: Users }
}

export const provides: Provides = { users: services => new Users(services) }

/** Accounts, and the job preferences of their owners. */
export class Users {
  readonly records: Records<User>
  readonly jobInfos: Records<UserJobInfo>

  constructor(private services: Pick<Services, 'aiPoints' | 'coupons' | 'store'>) {
    const { store } = services
    this.records = store.records('user')
    this.jobInfos = store.records('userJobInfo')
  }

  create(fields: Partial<User>) {
    return this.records.insert({ ...newUser, userDesId: randomBytes(9).toString('base64url'), ...fields } as Draft<User>)
  }

  /** The account with its current memberships, AI points and roles. */
  get(id: unknown): User | undefined {
    const user = this.records.get(id)
    return user && user.deleteFlag === 0 ? this.current(user) : undefined
  }

  /** Finds an account by phone number, mail address or public id. */
  by(contact: { tel: string } | { email: string } | { userDesId: string }) {
    const condition = 'userDesId' in contact ? { userDesId: possibleLinkIds(contact.userDesId) } : contact
    const user = Object.values(contact)[0] && this.records.first({ ...condition, deleteFlag: 0 })
    return user ? this.current(user) : undefined
  }

  /** Finds an account by phone number or mail address. */
  ownerOf(contact: string) {
    return this.by(contact.includes('@') ? { email: contact.toLowerCase() } : { tel: contact })
  }

  /** Whether the caller isn't known to own this phone number or mail address. */
  isStranger(contact: string, caller: string) {
    const owner = this.ownerOf(contact)
    return !owner || caller !== userKey(owner)
  }

  /** Where codes for the account are sent: to its phone number or, if there is none, its mail address. */
  contact({ tel, email }: User) {
    if (!tel && !email)
      throw new Refusal('请先绑定手机号或邮箱')
    return tel || email
  }

  private current(user: User): User {
    const { store } = this.services
    const { id: userId } = user
    const now = store.now()
    const isFuture = (end: string) => !!end && new Date(end) > now
    return {
      ...user,
      ifTutor: store.records('tutorInfo').count({ userId, status: tutorStates.selling }) ? 1 : 0,
      ifKol: store.records('kolApply').count({ userId, applyState: promoterStates.approved }) ? 1 : 0,
      ifSchool: store.records('schoolStudent').count({ userId }) ? 2 : 0,
      ifMember: user.ifLifeMember || isFuture(user.gmtEnd) ? 1 : 0,
      ifCourseMember: isFuture(user.gmtEndCourse) ? 1 : 0,
      aiRefuelNum: this.services.aiPoints.balance(user),
    }
  }

  /** Closes an account. Its phone number and mail address can be used for a new one. */
  erase({ id }: { id: number }) {
    this.records.update(id, { ...newUser, deleteFlag: closedFlag })
  }

  jobInfo(user: { id: number }) {
    return this.jobInfos.first({ userId: user.id })
  }

  /** Changes or creates the job preferences. Once they are complete, the user gets a welcome gift. */
  changeJobInfo(user: { id: number }, changes: Partial<UserJobInfo>) {
    const info = this.jobInfos.put({ userId: user.id }, changes, newJobInfo)
    if (info.ifReceiveGift || !info.preferenceJob || !info.identityType)
      return info
    this.services.coupons.giveWelcomeGift(user)
    return this.jobInfos.update(info.id, { ifReceiveGift: 1 })
  }

  /** Adds the cities from a resume to the job preferences, if there are none. Recommended positions depend on them. */
  addPreferredCities(names: string, user: { id: number }) {
    const named = names.split(/[、，,/\s]+/)
    const cities = cityEntries.filter(({ name }) => named.includes(name) || named.includes(`${name}市`)).slice(0, 2)
    if (cities.length && !this.jobInfo(user)?.preferenceCity) {
      this.changeJobInfo(user, {
        preferenceCity: cities.map(({ name }) => name).join(),
        preferenceCityId: cities.map(({ id }) => id).join(),
      })
    }
  }
}

/** Whether anybody can sign in to the account. Sample members of a new installation have no way to do so. */
export const canSignIn = ({ tel, email, bindingWechat }: User) => !!(tel || email || bindingWechat)

/** The account for its owner, without the password hash. */
export const shownUser = (user: User): User => ({ ...user, pwd: user.pwd && 'set' })
