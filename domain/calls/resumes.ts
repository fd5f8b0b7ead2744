/*
 * Builds the table of resume calls: a key is a request path, and its value says how the call is
 * requested, which fields it reads and, through `gives`, what type the answer has. Calls for
 * section entries are generated from `sections`, and the style settings that a resume accepts from
 * `editableFields`; both are spread into the table beside the calls written out by hand. No
 * request is handled here: the table is exported as a value, and its types are merged into
 * `Calls`. The tables are computed while the module loads, so the field maps have to stand above
 * `resumesCalls`. Several calls share one map, so an edit to a map changes all calls that spread
 * it.
 */
import type { All, Call, Field, ListPage } from '.'
import type {
  CollectedTemplate,
  CvBasic,
  Lang,
  ListedResume,
  MallTemplate,
  Photo,
  Region,
  Resume,
  ResumeRecord,
  ResumeSection,
  SectionEntry,
  SkillEntry,
  StylePair,
  StyleTemplate,
  TagBusiness,
  TemplateSample,
  UniversityPair,
  UniversityTemplate,
} from '../records'
import type { Advice, AdviceRow } from '../resumes/advice'
import type { Case, CaseCategory, FillTip } from '../resumes/cases/index'
import type { ProblemLocation } from '../resumes/resumeProblems'
import type { CodeFields, EntryField, EntryPath, Section, SectionKey } from '../resumes/sections'
import {
  aliases,
  changesOf,
  flag,
  get,
  id,
  idempotencyKey,
  list,
  longText,
  number,
  numberOrEmpty,
  oneOf,
  optional,
  paging,
  post,
  refuse,
  severalMethods,
  text,
  textUpTo,
} from '.'
import { editableFields, newResume, settingLimits } from '../resumes/newResume'
import { emptyBasic } from '../resumes/personalDetails'
import { sections } from '../resumes/sections'

/** Entry fields that are neither a line of text nor the rich text of their section. */
const specialFields: Partial<Record<EntryField, Field<unknown>>> & {
  /**
   * The `Partial` half of this type merely permits names, while this half demands a reader for
   * each required field of `CodeFields`, with exactly that field's type. A new code field without
   * a reader here therefore fails to compile instead of silently falling back to `text` in
   * `entryFields`.
   */
  [Name in keyof CodeFields]: Field<CodeFields[Name]>
} = {
  customModuleId: id,
  educationBackground: numberOrEmpty,
  rankingType: numberOrEmpty,
  ifFulltime: flag,
  ifNow: flag,
  certDes: text,
}

/** The fields of an entry that users can write. All are optional: each page sends only those that it changes. */
const entryFields = ({ fields, text: rich }: Section) =>
  Object.fromEntries(fields.map(field => [field, optional(specialFields[field] ?? (field === rich ? longText : text))]))
/**
 * One type serves the paths of every section, so the compiler doesn't notice when a page sends a
 * field that belongs to another section. Which fields a path really reads is decided at run time
 * by `entryFields`.
 */
type Entry = Partial<SectionEntry>

/**
 * Turns the paths of each section into calls. A section may lack any path but `update`; a missing
 * one becomes the key '', and the filter at the end drops that key, which would otherwise land in
 * the table as an empty path. For example, a section with only `add` and `update` ends up with two
 * calls. `entryFields` is spread last, so a section field named like a fixed field, such as
 * `sort`, would replace it. The computed keys lose their types, so the cast states them by hand:
 * change both together, as the compiler doesn't compare them.
 */
const entryCalls = Object.fromEntries(Object.entries(sections).flatMap(([key, section]) => {
  const { add, addBlank, update, read, move, sort } = section.paths
  return Object.entries({
    ...aliases(
      [add ?? '', addBlank ?? ''],
      post({
        resumeId: id,
        sort: optional(number),
        delFlag: optional(flag),
        begun: idempotencyKey,
        ...entryFields(section),
      }),
    ),
    [update]: post({ id, delFlag: optional(flag), ...entryFields(section) }),
    [read ?? '']: get({ id }),
    [move ?? '']: get({ lastId: id, nextId: id }),
    [sort ?? '']: post({ [key]: list({ id }) }),
  }).filter(([path]) => path)
})) as any as
& Record<EntryPath<'add'> | EntryPath<'addBlank'>, Call<'post', Entry & { resumeId: number }, { data: SectionEntry }>>
& Record<EntryPath<'update'>, Call<'post', Entry & { id: number }, Pick<SectionEntry, 'borrowedText'>>>
& Record<EntryPath<'read'>, Call<'get', { id: number }, { experience: SectionEntry | undefined }>>
& Record<EntryPath<'move'>, Call<'get', { lastId: number, nextId: number }, void>>
& Record<EntryPath<'sort'>, Call<'post', Partial<Record<SectionKey, { id: number }[]>>, void>>

/**
 * Both bounds are allowed: with 10 and 20, the value 20 is accepted, while 20.5 goes to `refuse`.
 * The value is refused rather than moved to the nearest bound. The condition asks what is inside
 * the range, not what is outside, so NaN fails it as well. Fractions within the range pass this
 * check.
 */
const numberBetween = (minimum: number, maximum: number): Field<number> => (sent) => {
  const value = number(sent)
  return value >= minimum && value <= maximum ? value : refuse()
}
/**
 * Accepts # followed by three to eight hexadecimal digits in either case, so '#1a2B3c' passes,
 * while 'red' and '#12' go to `refuse`. The pattern is anchored at both ends, so nothing may
 * surround the colour. An empty string is refused too, which means that a page can't clear a
 * colour by sending ''.
 */
const colour: Field<string> = sent => /^#[\da-f]{3,8}$/i.test(text(sent)) ? text(sent) : refuse()

/** The name and the style settings of a resume. Each page sends only those that it changes. */
const resumeFields = Object.fromEntries(editableFields.map((field) => {
  // The default value in `newResume` decides how a field is read. A numeric default gives a number
  // within `settingLimits`, or within plus or minus 1e9 if the field has no limits there.
  // Otherwise a name that contains "color" in any case is read as a colour, and the rest as text.
  // Changing a default from 12 to '12' would therefore drop the limits and let the field take
  // text.
  const read: Field<string | number> = typeof newResume[field] === 'number'
    ? numberBetween(...settingLimits[field] ?? [-1e9, 1e9])
    : /color/i.test(field) ? colour : text
  // `optional` applies to each field separately, so a request that changes one setting isn't
  // refused for lacking the others. `Object.fromEntries` forgets which field has which type, so
  // the cast takes the types from `ResumeRecord`. The compiler doesn't check that they agree with
  // the defaults in `newResume`, from which the readers are chosen.
  return [field, optional(read)]
})) as { [K in typeof editableFields[number]]: Field<ResumeRecord[K] | undefined> }

/** Personal details. Each page sends only those that it changes. */
const personFields = {
  ...aliases(Object.keys(emptyBasic) as (keyof typeof emptyBasic)[], optional(textUpTo(200))),
  gender: optional(numberOrEmpty),
  applyStatus: optional(numberOrEmpty),
  birthdayShow: optional(flag),
  headImgId: optional(id),
}

/** Filters and sort order for lists of templates. */
const templateSearch = {
  ...paging,
  keyWord: optional(textUpTo(50)),
  industryid: optional(number),
  industryId: optional(number),
  quarterid: optional(number),
  lang: optional(number),
  sortType: optional(number),
}

/** Flags for details that a published sample leaves out. */
const hidingFlags = ['ifHideEduInfo', 'ifHideEduTime', 'ifHideJobInfo', 'ifHideJobTime', 'ifHideProjectInfo', 'ifHideHeadImgInfo'] as const

/**
 * Shared by the calls that add, insert and update skills. A field added here becomes mandatory in
 * `addSkillOrCert` and `insertSkillOrCert`, whereas the update passes the map through `changesOf`.
 */
const skill = { name: text, describe: text }

/**
 * The keys are the paths that clients request, so their spelling is part of the contract, even
 * where it is unusual, as in `cancleLikeToTmpl`. A part such as `:id` is taken from the path
 * itself; other values are listed as fields. The generated entry calls come first, so a path
 * written out below would replace a generated one of the same name. The constant has no type
 * annotation because the declaration at the end needs the inferred type with its literal paths.
 */
const resumesCalls = {
  ...entryCalls,

  // Order of the entries, and template
  'app/orderByTimeDesc/:id': get(),
  'app/changeCvTmpl/:tmplId/:id': get(),

  // Personal details
  ...aliases(['app/cv/updateCvBasicInfo', 'app/cv/updateCvBasicInfoAllowNull'], post({ id, ...personFields })),
  'app/cv/updateCvBasicInfoByResumeId': post({ resumeId: id, ...personFields }),
  'app/cv/saveHeadPhoto': post({ resumeId: id, headImg: text }),
  'app/cv/myPhotoList': get().gives<{ list: Photo[] }>(),
  'app/cv/deleteMyPhoto/:id': post(),

  // Tips and examples
  'app/common/getCvFillTipsByParentId': get({ id, lang: flag }).gives<{ cvFillTipsEntityList: FillTip[] }>(),
  /**
   * `fitting` is the group of example texts that suits `job`. If `job` lists several jobs, the first known job counts.
   */
  'app/common/getCvModuleCasesClass': get({ id, job: optional(textUpTo(300)) }).gives<{
    cvModuleCasesEntityList: CaseCategory[]
    /**
     * May be absent, just as `job` may be, so callers need a way to show the categories without a
     * suggested group.
     */
    fitting?: { id: number, name: string }
  }>(),
  'app/common/getCvModuleCasesByParentId': get({ id, lang: flag, job: optional(textUpTo(300)) }).gives<{
    total: number
    /**
     * Joins two numbers to the stored example. `giveLike` and `cancelLike` declare no answer data,
     * so a client can't read new numbers from those calls.
     */
    cvModuleCasesEntityList: (Case & { agree: number, allAgree: number })[]
  }>(),
  'app/common/giveLike': post({ moduleId: id }),
  'app/common/cancelLike': post({ moduleId: id }),

  // Downloads and emails
  'app/checkCvDownNum': get().gives<{ ifDown: boolean }>(),
  'app/ignore/toPdf/resumeToPdfApp/V3/:id': get({ from: optional(text), cvDownloadSizeType: optional(number) }).gives<{ url: string, name: string }>(),
  'ignore/toPdf/app/resumeImgReviewDown/v3': get({ resumeId: id, from: optional(text) }).gives<{ url: string, name: string }>(),
  ...aliases(['ignore/toPdf/app/resumeImgReview', 'ignore/toPdf/app/resumeImgReview/v2'], get({ resumeId: id }).gives<{ url: string, name: string }>()),
  ...aliases(
    [
      'app/ignore/toPdf/resumeToPdfTemp/V3/:id',
      'app/ignore/toPdf/resumeToPdfTemp/:id',
      'ignore/toPdf/resumeToPdfTemp/:id',
    ],
    get().gives<{ cvName: string }>(),
  ),
  'app/email/sendemail/sendCvToEmail': post({
    receivedBy: text,
    emailTitle: textUpTo(200),
    attachmentList: list({ cvId: optional(number), url: optional(text), name: text }),
  }),

  // Templates
  ...aliases(
    [
      'app/common/tmplMallListByPage',
      'app/common/getTmplMallListByKeyWordV2',
      'app/common/notLoginTmplMallListByPage',
      'app/common/getRecommendTmplMallListByTitle',
    ],
    post(templateSearch).gives<{ tmplResumeList: MallTemplate[] }>(),
  ),
  'app/common/getRecommendTmplMallListV2': post(paging).gives<{ tmplResumeList: MallTemplate[] }>(),
  'app/modulecases/tmplresume/getHotTmplResume': get().gives<{ tmplResumeList: MallTemplate[] }>(),
  'modulecases/tmplmalindustry/getIndustryInfo': get().gives<{ industryList: { industryId: number, industryName: string }[] }>(),
  'modulecases/tmplmalquarters/getQuarterInfo': get().gives<{ quarterList: { jobId: number, jobName: string }[] }>(),
  ...aliases(['app/tmplmall/getTmplMallListHome', 'app/tmplmall/getTmplMallListHomeNoLogin'], get(paging).gives<{ page: ListPage<StylePair> }>()),
  ...aliases(
    ['app/common/getTmplResumeInfoLogin', 'app/common/getTmplResumeInfo'],
    get({ tmplId: id }).gives<{ resume: TemplateSample, tmplResumeBasicEntity: CvBasic }>(),
  ),
  ...aliases(['app/common/addLikeNub', 'app/common/cancelLikeNub', 'app/common/addCollectNub', 'app/common/cancelCollectNub', 'app/common/addUseNub'], get()),
  'app/common/getMyTmplCollectByPage': get(paging).gives<{ page: ListPage<MallTemplate> }>(),
  'app/common/giveLikeToTmpl': post({ tmplResumeId: id }),
  'app/common/cancleLikeToTmpl': severalMethods({ id, tmplResumeId: id }),
  'app/common/collectToTmpl': post({ tmplResumeId: id }),
  'app/common/cancleCollectToTmpl': get({ id }),

  // Sections and tags
  ...aliases(
    [
      'app/cv/getCvModuleHasAdd',
      'app/cv/getCvModuleNotAdd',
      'app/cv/getCvModuleHasAddNoEdu',
      'app/cv/getCvModuleNotAddNoEdu',
    ],
    get({ resumeId: id }).gives<{ cvModuleEntityList: ResumeSection[] }>(),
  ),
  'app/cv/updateResumeModule': post({ id, customModuleName: optional(text), delFlag: optional(oneOf(1, 0, -1)) }),
  'app/cv/addResumeModule': post({ resumeId: id, customModuleName: optional(text) }).gives<{ cvModule: ResumeSection }>(),
  'app/cv/updateMoveResumeModule': post({ sort: list({ id }) }),
  'app/common/getTopCvTags': get().gives<{ list: { name: string, classify: number }[] }>(),
  'app/common/getMyCvTags': get({ resumeId: id }).gives<{ list: TagBusiness[] }>(),
  'app/common/saveTagBusiness': post({ businessId: id, name: text }).gives<{ tagBusiness: TagBusiness }>(),
  'app/common/deleteTagBusiness': get({ id }),

  // Resumes
  ...aliases(
    ['app/cv/getMyResumeList', 'app/cv/getMyResumeListFromCvList', 'app/getMyResumeList'],
    get().gives<{ ifSetDefaultCv: 0 | 1 | 2 | 3, langChn: number, langEng: number, list: ListedResume[] }>(),
  ),
  'app/cv/chooseDefaultResume': post({ id }),
  ...aliases(['app/cv/updateDefaultResume', 'app/cv/updateDefaultResumeFromDel', 'app/cv/updateDefaultResumeByDel'], post()),
  /** Changes the online resume, or the latest school in it. Each page sends only one of the two. */
  'app/user/perfectRecommentdInfo': post({
    onlineCvId: optional(id),
    schoolName: optional(textUpTo(200)),
    graduationYear: optional(textUpTo(20)),
    educationBackground: optional(textUpTo(2)),
  }),
  // Requested by `http.change`, so that a retry after a lost response doesn't create a second resume.
  'app/cv/addResume': get({ tmplId: optional(id), lang: flag, ifOnline: flag }).gives<{ id: number }>(),
  'app/newTransResumeInfo': get({ id, fromLang: text, toLang: text }).gives<{ resumeId: number }>(),
  'app/parsingCv': get({ cvUrl: text, cvName: text, lang: optional(number) }).gives<{ id: number, lang: Lang }>(),
  'app/cv/copyCv': get({ id }).gives<{ id: number }>(),
  'app/copyCvReturnId/:id': post().gives<{ id: number }>(),
  /** Applies later changes of the original resume to the online resume, which is a copy of it. */
  'app/cv/takeCorrections': post(),
  /** Keeps the online resume as it is in spite of later changes of the original resume. */
  'app/cv/leaveCorrections': post(),
  /** `withheld` lists the parts of an online resume that employers can't see, as they still come from a sample. */
  'app/cv/getCvInfo': get({ id }).gives<{ resume: Resume, withheld: ProblemLocation[] }>(),
  'app/cv/getCvBasicInfo': get({ resumeId: id }).gives<{ cvBasicEntity: CvBasic }>(),
  ...aliases(['app/cv/updateResumeEntity', 'app/updateResumeEntity'], post({ id, delFlag: optional(number), ...resumeFields })),

  'app/cv/removeSamples': post({ id }),

  // Resume check, and publishing as a sample
  'app/resume/cvaicheckadvicemodule/queryCheckAdviceByModule/:id': get().gives<{
    list: AdviceRow[]
    fraction: number
    adviceNum: number
    /**
     * `getCvScoreRank` near the end of the table declares the same pair of numbers under the same
     * name, so keep both shapes in step.
     */
    cvScorePersonNum: { allPersonNum: number, nowPersonNum: number }
  }>(),
  'app/resume/cvaicheckadvice/aiCheck/:id/:kind': get(),
  'app/modulecases/tmplresume/applyBigCowCv': post({
    id,
    resumeName: textUpTo(50),
    expectIndustry: textUpTo(50),
    expectJob: textUpTo(50),
    school: textUpTo(50),
    apply: optional(number),
    ...aliases(hidingFlags, flag),
  }),

  // Entries
  'app/cv/getCvEducationByResumeId': get({ resumeId: id }).gives<{ cvEducationExperienceEntityList: SectionEntry[] }>(),
  'app/cv/getSharedCv': get({ cvId: text }).gives<{
    /**
     * `Omit` exists only in the types. An object that still holds these five fields is accepted by
     * the compiler if it comes from a variable, so the code that answers has to leave them out
     * itself. Note that `cvId` is read as text here and in `useSharedCv`, not as a numeric id.
     */
    resume: Omit<Resume, 'userId' | 'ranking' | 'score' | 'keptAfter' | 'tmplId'>
    cvBasicEntity: CvBasic
    ifUse: boolean
  }>(),
  'app/cv/useSharedCv': post({ cvId: text }).gives<{ id: number }>(),
  'app/cv/addSkillOrCert': post({ resumeId: id, skillOrCert: list({ type: text, customName: text, skillorcertInfoEntityList: list(skill) }) }),
  'app/cv/insertSkillOrCert': post({ mainId: id, ...skill, begun: idempotencyKey }).gives<{ cvSkillorcertInfo: SkillEntry }>(),
  'app/cv/updateCvSkillOrCertSonById': post({ id, ...changesOf(skill) }),
  'app/cv/deleteSkillOrCert': get({ id }),
  'app/cv/sortCvSkillOrCertSon': post({ skillOrCertSon: list({ id }) }),

  // School themes
  'modulecases/universitytmpl/getUniversityTmplListByUniversityId/:id': get().gives<{
    universityTmplList: UniversityTemplate[]
    /**
     * The key is required but its value may be undefined, so the answering code must state
     * explicitly that no school was found. JSON drops undefined values, so a client sees no key at
     * all in that case.
     */
    schoolInfo: { id: number, schoolName: string } | undefined
  }>(),
  'modulecases/universitytmpl/getUniversityTmplListByUniversityName': get({ schoolName: text }).gives<{
    universityTmplList: UniversityTemplate[]
    schoolInfo: { id: number, schoolName: string } | undefined
  }>(),
  ...aliases([
    'app/modulecases/tmplstyle/getStyleAndUniversityTmplListByCollection',
    'app/modulecases/tmplstyle/getTmplstyleListByCollection',
  ] as const, get().gives<{ list: CollectedTemplate[] }>()),
  'app/tmplmall/queryUniversityTmplListByRegion': get({ ...paging, region: text }).gives<{ page: ListPage<UniversityPair> }>(),
  ...aliases(
    ['app/tmplmall/queryUniversityTmplListByUniversityIdLogin', 'app/tmplmall/queryUniversityTmplListByUniversityId'],
    get({ ...paging, schoolId: id }).gives<{
      page: ListPage<UniversityPair>
      /**
       * Here the key itself is optional, so the answering code may leave it out without a compile
       * error, unlike in the two theme lists above.
       */
      schoolInfo?: { id: number, schoolName: string }
    }>(),
  ),
  'app/tmplmall/getBasicsUniversityTmplList': get().gives<{ universityTmplList: UniversityPair[] }>(),
  'tmplmall/getUniversityTmplHomeByRand': get(paging).gives<{ universityTmplHomeList: UniversityPair[] }>(),
  'common/schoolinfo/getSchoolListByRegionAndProvince': get().gives<{ regionList: Region[] }>(),
  'app/upload/uploadUniversityBg': post().gives<{ universityBg1: string, universityBg2: string }>(),
  'app/upload/saveUniversityTmplTemp': post({
    schoolName: textUpTo(50),
    universityMotto: textUpTo(50),
    universityTmplBg1: text,
    universityTmplBg2: text,
  }).gives<{ universityTmplTemp: { id: string } }>(),
  'app/tmplmall/getCustomTmplInfo': get({ id: text }).gives<{
    /**
     * Last of three calls that fit together. `uploadUniversityBg` gives `universityBg1` and
     * `universityBg2`, `saveUniversityTmplTemp` takes such values as `universityTmplBg1` and
     * `universityTmplBg2` and gives an id, and this call reads the theme back by that id. The
     * names of the pictures differ between the first two steps, so the answer of the upload can't
     * be passed on unchanged.
     */
    universityTmplTemp: {
      /**
       * A string, unlike the numeric ids of resumes and entries, which is why the request reads it
       * with `text` instead of `id`.
       */
      id: string
      schoolName: string
      universityMotto: string
      universityTmplBg1: string
      universityTmplBg2: string
    }
  }>(),

  // Export as a Word document
  'ignore/toPdf/resumeToWord/v2/:id': get({ from: optional(text) }).gives<{ response: { result: { token: string } } }>(),
  'ignore/toPdf/downWordResume/:token': get().gives<{ response: { result: { status: 'Failed' | 'Doing' | 'Done', fileurl?: string, name?: string } } }>(),

  // These calls are only used by clients outside this app.
  'app/modulecases/tmplresume/getTmplStyleCvChAndEn/:tmplId': get().gives<{ tmplResume: { tmplIdCh: number, tmplIdEn: number } }>(),
  'app/common/createTmplcvCoverimg': get({ id }).gives<{ shareCoverImg: string }>(),
  'modulecases/tmplmalhotkeywords/getHotKeyWordsTagList': get().gives<{ tmplmalHotKeywordsList: { name: string }[] }>(),
  'app/getResumeInfoById': get({ id }).gives<{ cv: Resume }>(),
  'app/resume/cvaicheckadvice/getCheckAdviceByResumeId/:id': get().gives<{ list: Advice[] }>(),
  'app/resume/cvscorepersonnum/getCvScoreRank/:score': get().gives<{ cvScorePersonNum: { allPersonNum: number, nowPersonNum: number } }>(),
  'app/cv/getEduByCvId': get({ resumeId: id }).gives<{ list: SectionEntry[] }>(),
  'resume/cveducationexperience/getInfoByCvId/:resumeId': get().gives<{ list: SectionEntry[] }>(),
  'app/cv/getCvCertListByResumeId': get({ resumeId: id }).gives<{ cvCertInfoEntityList: SectionEntry[] }>(),
  'app/cv/getCustomItemInfo': get({ resumeId: id, customModuleId: id }).gives<{ customInfoEntity: SectionEntry | undefined }>(),
  /** `classId` 0 returns all templates. */
  'app/modulecases/tmplstyle/getTmplstyleListByClass': get({ classId: id }).gives<{ list: StyleTemplate[] }>(),
}
export default resumesCalls

/**
 * Adds the calls to the shared `Calls` interface by declaration merging. This has no effect at run
 * time: the calls themselves are available only through the default export.
 */
declare module '.' {
  // If another table declares the same path with a different type, the merged interface fails to
  // compile. Two identical declarations pass unnoticed.
  interface Calls extends All<typeof resumesCalls> {}
}
