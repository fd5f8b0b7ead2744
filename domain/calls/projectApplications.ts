/*
 * Describes the requests for applying to projects: listing open ones, saving an application in
 * steps, submitting it for audit and following its state. `submitProjectTermInfo` replies with
 * both an `id` and an `applyNo`; most later writes to the form use the first, while the reading
 * calls and the education and English entries use the second. Field sets that several steps send
 * are defined once above the table, so changing one changes each call that spreads it.
 */
import type { All } from '.'
import type {
  AppliedProject,
  ChosenProject,
  EducationEntry,
  EnglishEntry,
  OpenProject,
  ProjectApplication,
  ProjectStep,
  ShownAppliedProject,
} from '../projects/projectApplications'
import type { projectTypes } from '../projects/workspace'
import { aliases, changesOf, flag, get, id, idempotencyKey, list, number, optional, post, text, textUpTo } from '.'

/**
 * The reply is the same whether an application is read by `applyNo` alone or together with a
 * project. Education and English entries stand beside the application, not inside it.
 */
interface WholeApplication {
  veltoProjectApply: ProjectApplication
  veltoProjectApplyEduList: EducationEntry[]
  veltoProjectApplyEngList: EnglishEntry[]
  veltoProjectInfoList: ChosenProject[]
}

/** A programme or a camp that the user has bought. */
interface BoughtProject {
  /**
   * Present in all variants of `MyProject`, so it can be read before `projectType` is checked.
   * `coverImg` can't, because applications lack it.
   */
  applyNo: string
  productType: number
  projectName: string
  coverImg: string
  gmtStart: string
}

/** Something the user has applied for, was sold or has bought, see `projectTypes`. */
export type MyProject
  = | Pick<ProjectApplication, 'applyNo' | 'userName' | 'state' | 'projectCrowd'> & {
    /**
     * Tells the variants of the union apart. This works only while `projectTypes` keeps literal
     * types; widened to plain numbers or strings, the variants could no longer be narrowed.
     */
    projectType: typeof projectTypes.application
    /**
     * One application can cover several projects, hence a list.
     */
    veltoProjectApplyLinkProjectList: ShownAppliedProject[]
  }
  | BoughtProject & { projectType: typeof projectTypes.soldProgramme, gmtEnd: string }
  | BoughtProject & { projectType: typeof projectTypes.camp }

const line = textUpTo(200)
const optionalLine = optional(line)
/**
 * Optional throughout, so that a step can send just its own fields. `submitProjectInfo` and
 * `submitProjectInfoToAudit` share it, and these checks alone don't tell a partial form from a
 * complete one.
 */
const applicant = {
  userName: optionalLine,
  firstName: optionalLine,
  lastName: optionalLine,
  sex: optionalLine,
  idCard: optionalLine,
  birthTime: optionalLine,
  phone: optionalLine,
  email: optional(textUpTo(254)),
  wechat: optionalLine,
  address: optionalLine,
  referrer: optionalLine,
  headImg: optionalLine,
  emergencyContact: optionalLine,
  emergencyContactRelation: optionalLine,
  emergencyContactPhone: optionalLine,
  cvId: optional(id),
  ifDrugAllergy: optionalLine,
  schoolName: optionalLine,
  schoolGrade: optionalLine,
  englishLevel: optionalLine,
  englishGrades: optionalLine,
  signUrl: optionalLine,
}

/**
 * Named like the field it checks, because the calls use it in shorthand; renaming it would rename
 * the sent field. For a chosen project `{ id: 7, termId: 31 }` with a signed contract,
 * `signedTerms` holds 31, not 7.
 */
const veltoProjectInfoList = optional(list({ id, termId: id }))
/** The ids of the project terms for which a guardian has signed the contract. */
const signedTerms = optional(list(id))
const education = { schoolName: line, specialtyName: line, startTime: line, educationBackground: line, gpa: line }
/**
 * `score` is text, so both 6.5 and B+ fit.
 */
const english = { examName: line, score: line, examTime: line, remark: line }
/**
 * Links an education or English entry to its application by number. `id` may be absent, as for an
 * entry that isn't stored yet. `begun` is an idempotency key: a retry has to repeat the key of the
 * first attempt, or it looks like a separate submission.
 */
const entry = { projectApplyNo: text, id: optional(id), begun: idempotencyKey }
/**
 * Contact data for the two short forms that work without a full application. Unlike in
 * `applicant`, nothing is optional here.
 */
const lead = { projectId: number, userName: line, school: line, phone: line, wechat: line, referrer: text }

const applicationCalls = {
  ...aliases(
    ['app/veltoproject/getCanApplyProjectList', 'app/veltoproject/getCanApplyProjectListByHighSchool'] as const,
    get().gives<{ list: OpenProject[] }>(),
  ),
  'app/veltoproject/getCanApplyProjectListByProjectId/:projectId': get().gives<{ list: OpenProject[] }>(),
  'app/veltoproject/checkIfNotSubmitApplyProject': get().gives<{ ifNotSubmit: boolean }>(),
  'app/veltoproject/getApplyProjectInfoByApplyNo/:applyNo': get().gives<WholeApplication>(),
  'app/veltoproject/getApplyProjectInfoByApplyNoAndProjectId/:applyNo/:projectId': get().gives<WholeApplication>(),

  ...aliases(
    ['app/veltoproject/submitProjectTermInfo', 'app/veltoproject/submitProjectTermInfoAudit'] as const,
    post({
      id,
      applyNo: text,
      projectCrowd: flag,
      shareUserId: id,
      lastStep: optional(number),
      veltoProjectInfoList,
    }).gives<{ id: number, applyNo: string }>(),
  ),
  'app/veltoproject/submitProjectInfo': post({ id, lastStep: optional(number), signedTerms, ...applicant }),
  'app/veltoproject/submitProjectInfoByApplyNo': post({ applyNo: text, headImg: text }),
  'app/veltoproject/submitProjectInfoToAudit': post({ id, veltoProjectInfoList, signedTerms, ...applicant }),
  'app/veltoproject/submitProjectInfoToAuditFromSign': post({ id, signUrl: text, signedTerms }),

  'app/veltoproject/submitProjectEduInfo': post({ ...entry, ...changesOf(education) }),
  'app/veltoproject/submitProjectEngInfo': post({ ...entry, ...changesOf(english) }),
  'app/veltoproject/updateProjectEduInfo': post({ projectApplyNo: text, veltoProjectApplyEduList: list({ id }) }),
  'app/veltoproject/updateProjectEngInfo': post({ projectApplyNo: text, veltoProjectApplyEngList: list({ id }) }),
  'app/veltoproject/delProjectEduInfo/:id': post(),
  'app/veltoproject/delProjectEngInfo/:id': post(),

  'app/veltoproject/getApplyProjectStateByApplyNo/:applyNo/:applyLinkId': get().gives<{
    veltoProjectApply: ProjectApplication
    /**
     * A single object, since `applyLinkId` in the path picks one project of the application; the
     * steps below belong to that project.
     */
    veltoProjectApplyLinkProject: AppliedProject
    veltoProjectApplyLinkProjectStateList: ProjectStep[]
  }>(),
  'app/veltoproject/getApplyProjectStateOnlyByApplyNo/:applyNo': get().gives<{
    veltoProjectApply: ProjectApplication
  }>(),
  'app/veltoproject/getMyApplyListV2': get().gives<{ list: MyProject[] }>(),

  'app/applyproject/submitApply': post({ ...lead, url: text }),
  'app/applyproject/saveQMRVApply': post({ ...lead, smsCode: text, promoteId: id }).gives<{ courseId: number }>(),
}
export default applicationCalls

/**
 * Adds these calls to the shared `Calls` interface, including the paths that `aliases` produces.
 * Those are listed `as const` to keep them as literal types.
 */
declare module '.' {
  interface Calls extends All<typeof applicationCalls> {}
}
