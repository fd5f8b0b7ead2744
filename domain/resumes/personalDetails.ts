/** Default values of the personal details, except for the job preferences. */
export const emptyPerson = {
  name: '',
  phone: '',
  email: '',
  wechat: '',
  qq: '',
  website: '',
  headImg: '',
  /** Id of the user's `Photo` that `headImg` was taken from; 0 for none. */
  headImgId: 0,
  gender: '' as number | '',
  birthday: '',
  /** Whether the resume shows the birthday (1) or the age (0). */
  birthdayShow: 0 as 0 | 1,
  nowCityName: '',
  grade: '',
  seniority: '',
  height: '',
  weight: '',
  ethnic: '',
  hometown: '',
  marriage: '',
  politicalStatus: '',
}

/** Default values of all personal details. Online resumes take the job preferences from the account. */
export const emptyBasic = {
  ...emptyPerson,
  targetCityName: '',
  expectIndustry: '',
  expectJob: '',
  expectSalary: '',
  minSalary: '',
  maxSalary: '',
  applyStatus: '' as number | '',
  onceAWeek: '',
  internship: '',
  internshipStart: '',
  internshipEnd: '',
  joinTime: '',
}

/** The details that the form, the card and the printed resume show one by one. */
export type DetailField = Exclude<
  keyof typeof emptyBasic,
  'name' | 'phone' | 'email' | 'headImg' | 'headImgId' | 'birthdayShow' | 'minSalary' | 'maxSalary' | 'internshipStart' | 'internshipEnd'
>
