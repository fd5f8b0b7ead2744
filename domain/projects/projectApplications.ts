import type { Flag, Stored, VeltoProjectInfo, VeltoProjectTerm } from '../records'
import { addDays, formatDate } from '../dates'

/** An applicant's details. A pupil's emergency contact is their guardian. */
export interface Applicant {
  userName: string
  /** The applicant's name in pinyin. `firstName` is the family name. */
  firstName: string
  lastName: string
  sex: string
  idCard: string
  birthTime: string
  phone: string
  email: string
  wechat: string
  address: string
  /** Who recommended the applicant, as free text. */
  referrer: string
  /** The path of the photo, relative to `FILE_URL`. */
  headImg: string
  emergencyContact: string
  emergencyContactRelation: string
  emergencyContactPhone: string
  /** The attached resume; 0 for none. */
  cvId: number
  /** Only pupils fill in this field and the fields below. */
  ifDrugAllergy: string
  schoolName: string
  schoolGrade: string
  englishLevel: string
  englishGrades: string
  /** The path of the guardian's signature, relative to `FILE_URL`. */
  signUrl: string
}

export const blankApplicant: Applicant = {
  userName: '',
  firstName: '',
  lastName: '',
  sex: '',
  idCard: '',
  birthTime: '',
  phone: '',
  email: '',
  wechat: '',
  address: '',
  referrer: '',
  headImg: '',
  emergencyContact: '',
  emergencyContactRelation: '',
  emergencyContactPhone: '',
  cvId: 0,
  ifDrugAllergy: '',
  schoolName: '',
  schoolGrade: '',
  englishLevel: '',
  englishGrades: '',
  signUrl: '',
}

/** The states of an application. Once it is submitted, the staff decide about each of its projects separately. */
export const projectApplicationStates = { open: 0, submitted: 1, decided: 2 } as const

/** An application for one or two projects. */
export interface ProjectApplication extends Stored, Applicant {
  userId: number
  /** The application's number in page addresses. The user's device has generated it. */
  applyNo: string
  state: typeof projectApplicationStates[keyof typeof projectApplicationStates]
  /** The last completed step of the form; 0 for none. */
  lastStep: number
  projectCrowd: Flag
  /** The user whose shared link led the applicant here; 0 for none. */
  shareUserId: number
  /** The name of the chosen resume, and when it was chosen. */
  resumeName: string
  attachedCvDate: string
  /** The path of the PDF of the resume, which is made when the application is submitted. */
  attachedCvUrl: string
  /** When the application was last submitted. */
  gmtSubmit: string
  /** The id of the chosen resume, if the resume was deleted since. */
  goneCvId?: number
}

/** The states of a project that a user has applied for. */
export const projectStates = {
  chosen: 0,
  submitted: 1,
  refused: -1,
  accepted: 2,
  admitted: 10,
  refunded: -2,
} as const
export type ProjectState = typeof projectStates[keyof typeof projectStates]

export interface ProjectStep { state: ProjectState, gmtCreate: string, noPassReason: string }

/** A project that a user has applied for. An application can have two of them. */
export interface AppliedProject extends Stored {
  userId: number
  /** The application's id and number. */
  applicationId: number
  applyNo: string
  projectId: number
  termId: number
  state: ProjectState
  /** The price in fen, and whether it was paid. */
  fee: number
  ifPaid: Flag
  /** A PDF with the agreement of both sides. */
  contract?: { name: string, url: string }
  /** 1 once the participant can use the project's workspace. */
  pushState: Flag
  /** The states that the project has had, the oldest first. */
  steps: ProjectStep[]
}

/** One project of an application, as lists show it. */
export interface ShownAppliedProject extends AppliedProject, Pick<VeltoProjectInfo, 'projectName' | 'projectCoverImg'> {
  /** The first and the last day; '' while no term is chosen. */
  gmtStart: string
  gmtEnd: string
}

interface Entry extends Stored {
  userId: number
  applicationId: number
  place: number
  /** An id that the user's device has generated. Repeated requests with this id create only one entry. */
  begun?: string
}

export interface EducationEntry extends Entry {
  schoolName: string
  specialtyName: string
  /** The year in which the applicant began at the school. */
  startTime: string
  educationBackground: string
  gpa: string
}

export interface EnglishEntry extends Entry {
  examName: string
  score: string
  examTime: string
  remark: string
}

/** A project that can be chosen, with the terms that haven't begun. */
export interface OpenProject extends Omit<VeltoProjectInfo, 'details'> { veltoProjectTermList: VeltoProjectTerm[] }

/** The id of the wanted term if it can still be chosen, or else of the only one; 0 if the user must choose. */
export function termOf({ veltoProjectTermList: terms }: OpenProject, wanted = 0) {
  const only = terms.length === 1 ? terms[0] : undefined
  return (terms.find(({ id }) => id === wanted) ?? only)?.id ?? 0
}

/** A project that the user has chosen. `termId` is 0 until they have also chosen a term. */
export interface ChosenProject extends OpenProject, Pick<AppliedProject, 'termId' | 'state'> {
  /** The latest reason for a refusal. */
  noPassReason: string
}

/** The last day of a project that begins on `gmtStart`. */
export const lastDay = (gmtStart: string, projectDays: number) =>
  gmtStart && formatDate(addDays(new Date(gmtStart), projectDays - 1))

/** The maximum number of projects in an application. */
export const maxProjects = 2
export const tooManyProjects = '单次申请最多仅支持选择2个项目'

/** Whether an application can be changed. A submitted one can only be corrected after a refusal. */
export const canBeChanged = ({ state }: Pick<ProjectApplication, 'state'>, projects: Pick<AppliedProject, 'state'>[]) =>
  state === projectApplicationStates.open || projects.some(project => project.state === projectStates.refused)

/** The projects to submit: all projects of a new application, or only the refused ones. */
export const projectsToHandIn = <P extends Pick<AppliedProject, 'state'>>({ state }: Pick<ProjectApplication, 'state'>, projects: P[]) =>
  state ? projects.filter(project => project.state === projectStates.refused) : projects
