import type { Flag, Stored, VeltoProjectInfo, VeltoProjectTerm } from '../records'
import { addDays, formatDate } from '../dates'

/** What somebody tells of themselves to take part in projects. Pupils have a guardian as their emergency contact. */
export interface Applicant {
  userName: string
  /** In pinyin: the family name first. */
  firstName: string
  lastName: string
  sex: string
  idCard: string
  birthTime: string
  phone: string
  email: string
  wechat: string
  address: string
  /** Who has recommended them, in their own words. */
  referrer: string
  /** A path below `FILE_URL`, as `signUrl` is. */
  headImg: string
  emergencyContact: string
  emergencyContactRelation: string
  emergencyContactPhone: string
  /** The resume that goes with it; 0 for none. */
  cvId: number
  /** Of pupils alone. */
  ifDrugAllergy: string
  schoolName: string
  schoolGrade: string
  englishLevel: string
  englishGrades: string
  /** The guardian's signature. */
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

/** A request to take part in one or two projects. */
export interface ProjectApplication extends Stored, Applicant {
  userId: number
  /** All pages name it by this number, which its user's device has made. */
  applyNo: string
  /** 0 not handed in, 1 handed in, 2 decided project by project. */
  state: 0 | 1 | 2
  /** The step that was finished last; 0 for none. */
  lastStep: number
  projectCrowd: Flag
  /** Whose link led here; 0 for nobody's. */
  shareUserId: number
  /** The chosen resume's name, when it was chosen, and how it was when it was handed in: the path of a PDF. */
  resumeName: string
  attachedCvDate: string
  attachedCvUrl: string
  /** When it was handed in last. */
  gmtSubmit: string
  /** The chosen resume, where it was deleted since. */
  goneCvId?: number
}

/** What comes to pass with one project of an application. */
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

/** One project of an application: whoever is admitted takes part by it. */
export interface AppliedProject extends Stored {
  userId: number
  /** The application, by id and by number. */
  applicationId: number
  applyNo: string
  projectId: number
  termId: number
  state: ProjectState
  /** What is to be paid for it, in fen, and whether it was. */
  fee: number
  ifPaid: Flag
  /** A PDF: what both sides agree on. */
  contract?: { name: string, url: string }
  /** 1 once the workspace is open. */
  pushState: Flag
  /** The oldest first. */
  steps: ProjectStep[]
}

/** As lists show it. */
export interface ShownAppliedProject extends AppliedProject, Pick<VeltoProjectInfo, 'projectName' | 'projectCoverImg'> {
  /** Its first and its last day; '' while no term is chosen. */
  gmtStart: string
  gmtEnd: string
}

interface Entry extends Stored {
  userId: number
  applicationId: number
  place: number
  /** The id under which it began on its owner's device: however often that is sent, it is one. */
  begun?: string
}

export interface EducationEntry extends Entry {
  schoolName: string
  specialtyName: string
  /** The year. */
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

/** The term that somebody wants, as long as it is there; where there is but one, nobody needs to choose. */
export function termOf({ veltoProjectTermList: terms }: OpenProject, wanted = 0) {
  const only = terms.length === 1 ? terms[0] : undefined
  return (terms.find(({ id }) => id === wanted) ?? only)?.id ?? 0
}

/** One that was, with its term: 0 while none is chosen. */
export interface ChosenProject extends OpenProject, Pick<AppliedProject, 'termId' | 'state'> {
  /** Why it was refused last. */
  noPassReason: string
}

/** The last day of a project that begins on this one. */
export const lastDay = (gmtStart: string, projectDays: number) =>
  gmtStart && formatDate(addDays(new Date(gmtStart), projectDays - 1))

/** How many projects one application can be for. */
export const mostProjects = 2
export const tooManyProjects = '单次申请最多仅支持选择2个项目'

/** Handed in, it can only be changed to correct what was refused. */
export const canBeChanged = ({ state }: Pick<ProjectApplication, 'state'>, projects: Pick<AppliedProject, 'state'>[]) =>
  state === 0 || projects.some(project => project.state === projectStates.refused)

/** What goes out with the form: of an application that was decided, what was refused. */
export const toHandIn = <P extends Pick<AppliedProject, 'state'>>({ state }: Pick<ProjectApplication, 'state'>, projects: P[]) =>
  state ? projects.filter(project => project.state === projectStates.refused) : projects
