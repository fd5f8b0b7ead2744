import type { All, Call, Field, ListPage } from '.'
import type {
  CollectedTemplate,
  CvBasic,
  Lang,
  ListedResume,
  MallTemplate,
  ModuleRow,
  Photo,
  Region,
  Resume,
  ResumeRecord,
  SectionItem,
  SkillEntry,
  StylePair,
  StyleTemplate,
  TagBusiness,
  TemplateSample,
  UniversityPair,
  UniversityTemplate,
} from '../records'
import type { Advice, AdviceRow } from '../resumes/advice'
import type { Case, CaseClass, FillTip } from '../resumes/cases/index'
import type { Place } from '../resumes/openPlaces'
import type { EntryPath, Section, SectionKey } from '../resumes/sections'
import { changesOf, code, each, eitherWay, flag, get, id, list, longText, number, oneOf, optional, paging, post, refuse, text, textUpTo } from '.'
import { emptyBasic, newResume, sizes, writable } from '../resumes/newResume'
import { sections } from '../resumes/sections'

/** Fields of entries that are neither a line of text nor the rich text of their section. */
const special: Record<string, Field<any>> = {
  customModuleId: id,
  educationBackground: code,
  rankingType: code,
  ifFulltime: flag,
  ifNow: flag,
  certDes: text,
}

/** What its owner writes in an entry of this section: each page sends the fields that it changes. */
const entry = ({ fields, text: rich }: Section) =>
  Object.fromEntries(fields.map(field => [field, optional(special[field] ?? (field === rich ? longText : text))]))
type Entry = Partial<SectionItem>

const entryCalls = Object.fromEntries(Object.entries(sections).flatMap(([key, section]) => {
  const { add, addBlank, update, read, move, sort } = section.paths
  return Object.entries({
    ...each([add ?? '', addBlank ?? ''], post({ resumeId: id, sort: optional(number), delFlag: optional(flag), begun: optional(text), ...entry(section) })),
    [update]: post({ id, delFlag: optional(flag), ...entry(section) }),
    [read ?? '']: get({ id }),
    [move ?? '']: get({ lastId: id, nextId: id }),
    [sort ?? '']: post({ [key]: list({ id }) }),
  }).filter(([path]) => path)
})) as any as
& Record<EntryPath<'add'> | EntryPath<'addBlank'>, Call<'post', Entry & { resumeId: number }, { data: SectionItem }>>
& Record<EntryPath<'update'>, Call<'post', Entry & { id: number }, Pick<SectionItem, 'borrowedText'>>>
& Record<EntryPath<'read'>, Call<'get', { id: number }, { experience: SectionItem | undefined }>>
& Record<EntryPath<'move'>, Call<'get', { lastId: number, nextId: number }, void>>
& Record<EntryPath<'sort'>, Call<'post', Partial<Record<SectionKey, { id: number }[]>>, void>>

const size = (least: number, most: number): Field<number> => (sent) => {
  const value = number(sent)
  return value >= least && value <= most ? value : refuse()
}
const colour: Field<string> = sent => /^#[\da-f]{3,8}$/i.test(text(sent)) ? text(sent) : refuse()

/** Name, look and dress of a resume, each as it is kept: each page sends the fields that it changes. */
const ofResume = Object.fromEntries(writable.map((field) => {
  const read: Field<string | number> = typeof newResume[field] === 'number' ? size(...sizes[field] ?? [-1e9, 1e9]) : /color/i.test(field) ? colour : text
  return [field, optional(read)]
})) as { [K in typeof writable[number]]: Field<ResumeRecord[K] | undefined> }

/** Who a resume is about: each page sends the fields that it changes. */
const ofPerson = {
  ...each(Object.keys(emptyBasic) as (keyof typeof emptyBasic)[], optional(textUpTo(200))),
  gender: optional(code),
  applyStatus: optional(code),
  birthdayShow: optional(flag),
  headImgId: optional(id),
}

/** Which templates are wanted, and in which order. */
const templateSearch = {
  ...paging,
  keyWord: optional(textUpTo(50)),
  industryid: optional(number),
  industryId: optional(number),
  quarterid: optional(number),
  lang: optional(number),
  sortType: optional(number),
}

/** What a published sample doesn't show of its owner. */
const hiding = ['ifHideEduInfo', 'ifHideEduTime', 'ifHideJobInfo', 'ifHideJobTime', 'ifHideProjectInfo', 'ifHideHeadImgInfo'] as const

const skill = { name: text, describe: text }

const resumesCalls = {
  ...entryCalls,

  // Order and kind of a whole resume
  'app/orderByTimeDesc/:id': get(),
  'app/changeCvTmpl/:tmplId/:id': get(),

  // Who it is about
  ...each(['app/cv/updateCvBasicInfo', 'app/cv/updateCvBasicInfoAllowNull'], post({ id, ...ofPerson })),
  'app/cv/updateCvBasicInfoByResumeId': post({ resumeId: id, ...ofPerson }),
  'app/cv/saveHeadPhoto': post({ resumeId: id, headImg: text }),
  'app/cv/myPhotoList': get().gives<{ list: Photo[] }>(),
  'app/cv/deleteMyPhoto/:id': post(),

  // Tips and examples
  'app/common/getCvFillTipsByParentId': get({ id, lang: flag }).gives<{ cvFillTipsEntityList: FillTip[] }>(),
  /** `fitting` is the class whose examples come from work like the `job`: the first of several that is known. */
  'app/common/getCvModuleCasesClass': get({ id, job: optional(textUpTo(300)) }).gives<{
    cvModuleCasesEntityList: CaseClass[]
    fitting?: { id: number, name: string }
  }>(),
  'app/common/getCvModuleCasesByParentId': get({ id, lang: flag, job: optional(textUpTo(300)) }).gives<{
    total: number
    cvModuleCasesEntityList: (Case & { agree: number, allAgree: number })[]
  }>(),
  'app/common/giveLike': post({ moduleId: id }),
  'app/common/cancelLike': post({ moduleId: id }),

  // To take along and to send
  'app/checkCvDownNum': get().gives<{ ifDown: boolean }>(),
  'app/ignore/toPdf/resumeToPdfApp/V3/:id': get({ from: optional(text), cvDownloadSizeType: optional(number) }).gives<{ url: string, name: string }>(),
  'ignore/toPdf/app/resumeImgReviewDown/v3': get({ resumeId: id, from: optional(text) }).gives<{ url: string, name: string }>(),
  ...each(['ignore/toPdf/app/resumeImgReview', 'ignore/toPdf/app/resumeImgReview/v2'], get({ resumeId: id }).gives<{ url: string, name: string }>()),
  ...each(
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
  ...each(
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
  ...each(['app/tmplmall/getTmplMallListHome', 'app/tmplmall/getTmplMallListHomeNoLogin'], get(paging).gives<{ page: ListPage<StylePair> }>()),
  ...each(
    ['app/common/getTmplResumeInfoLogin', 'app/common/getTmplResumeInfo'],
    get({ tmplId: id }).gives<{ resume: TemplateSample, tmplResumeBasicEntity: CvBasic }>(),
  ),
  ...each(['app/common/addLikeNub', 'app/common/cancelLikeNub', 'app/common/addCollectNub', 'app/common/cancelCollectNub', 'app/common/addUseNub'], get()),
  'app/common/getMyTmplCollectByPage': get(paging).gives<{ page: ListPage<MallTemplate> }>(),
  'app/common/giveLikeToTmpl': post({ tmplResumeId: id }),
  'app/common/cancleLikeToTmpl': eitherWay({ id, tmplResumeId: id }),
  'app/common/collectToTmpl': post({ tmplResumeId: id }),
  'app/common/cancleCollectToTmpl': get({ id }),

  // Its sections and tags
  ...each(
    [
      'app/cv/getCvModuleHasAdd',
      'app/cv/getCvModuleNotAdd',
      'app/cv/getCvModuleHasAddNoEdu',
      'app/cv/getCvModuleNotAddNoEdu',
    ],
    get({ resumeId: id }).gives<{ cvModuleEntityList: ModuleRow[] }>(),
  ),
  'app/cv/updateResumeModule': post({ id, customModuleName: optional(text), delFlag: optional(oneOf(1, 0, -1)) }),
  'app/cv/addResumeModule': post({ resumeId: id, customModuleName: optional(text) }).gives<{ cvModule: ModuleRow }>(),
  'app/cv/updateMoveResumeModule': post({ sort: list({ id }) }),
  'app/common/getTopCvTags': get().gives<{ list: { name: string, classify: number }[] }>(),
  'app/common/getMyCvTags': get({ resumeId: id }).gives<{ list: TagBusiness[] }>(),
  'app/common/saveTagBusiness': post({ businessId: id, name: text }).gives<{ tagBusiness: TagBusiness }>(),
  'app/common/deleteTagBusiness': get({ id }),

  // Resumes themselves
  ...each(
    ['app/cv/getMyResumeList', 'app/cv/getMyResumeListFromCvList', 'app/getMyResumeList'],
    get().gives<{ ifSetDefaultCv: 0 | 1 | 2 | 3, langChn: number, langEng: number, list: ListedResume[] }>(),
  ),
  'app/cv/chooseDefaultResume': post({ id }),
  ...each(['app/cv/updateDefaultResume', 'app/cv/updateDefaultResumeFromDel', 'app/cv/updateDefaultResumeByDel'], post()),
  /** Which resume applications use, or the latest school in it: each page sends one of them. */
  'app/user/perfectRecommentdInfo': post({
    onlineCvId: optional(id),
    schoolName: optional(textUpTo(200)),
    graduationYear: optional(textUpTo(20)),
    educationBackground: optional(textUpTo(2)),
  }),
  // Asked by `http.change`, so that a lost answer never makes a second one.
  'app/cv/addResume': get({ tmplId: optional(id), lang: flag, ifOnline: flag }).gives<{ id: number }>(),
  'app/newTransResumeInfo': get({ id, fromLang: text, toLang: text }).gives<{ resumeId: number }>(),
  'app/parsingCv': get({ cvUrl: text, cvName: text, lang: optional(number) }).gives<{ id: number, lang: Lang }>(),
  'app/cv/copyCv': get({ id }).gives<{ id: number }>(),
  'app/copyCvReturnId/:id': post().gives<{ id: number }>(),
  /** Brings into the online resume what has been changed since in the one that it was made from. */
  'app/cv/takeCorrections': post(),
  /** Leaves it as it is. */
  'app/cv/leaveCorrections': post(),
  /** `withheld` is what employers don't get of the online resume, as it is still a sample's. */
  'app/cv/getCvInfo': get({ id }).gives<{ resume: Resume, withheld: Place[] }>(),
  'app/cv/getCvBasicInfo': get({ resumeId: id }).gives<{ cvBasicEntity: CvBasic }>(),
  ...each(['app/cv/updateResumeEntity', 'app/updateResumeEntity'], post({ id, delFlag: optional(number), ...ofResume })),

  'app/cv/removeSamples': post({ id }),

  // Checked, and offered to others
  'app/resume/cvaicheckadvicemodule/queryCheckAdviceByModule/:id': get().gives<{
    list: AdviceRow[]
    fraction: number
    adviceNum: number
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
    ...each(hiding, flag),
  }),

  // Entries
  'app/cv/getCvEducationByResumeId': get({ resumeId: id }).gives<{ cvEducationExperienceEntityList: SectionItem[] }>(),
  'app/cv/getSharedCv': get({ cvId: text }).gives<{
    resume: Omit<Resume, 'userId' | 'ranking' | 'score' | 'keptAfter' | 'tmplId'>
    cvBasicEntity: CvBasic
    ifUse: boolean
  }>(),
  'app/cv/useSharedCv': post({ cvId: text }).gives<{ id: number }>(),
  'app/cv/addSkillOrCert': post({ resumeId: id, skillOrCert: list({ type: text, customName: text, skillorcertInfoEntityList: list(skill) }) }),
  'app/cv/insertSkillOrCert': post({ mainId: id, ...skill, begun: optional(text) }).gives<{ cvSkillorcertInfo: SkillEntry }>(),
  'app/cv/updateCvSkillOrCertSonById': post({ id, ...changesOf(skill) }),
  'app/cv/deleteSkillOrCert': get({ id }),
  'app/cv/sortCvSkillOrCertSon': post({ skillOrCertSon: list({ id }) }),

  // Dresses of schools
  'modulecases/universitytmpl/getUniversityTmplListByUniversityId/:id': get().gives<{
    universityTmplList: UniversityTemplate[]
    schoolInfo: { id: number, schoolName: string } | undefined
  }>(),
  'modulecases/universitytmpl/getUniversityTmplListByUniversityName': get({ schoolName: text }).gives<{
    universityTmplList: UniversityTemplate[]
    schoolInfo: { id: number, schoolName: string } | undefined
  }>(),
  ...each([
    'app/modulecases/tmplstyle/getStyleAndUniversityTmplListByCollection',
    'app/modulecases/tmplstyle/getTmplstyleListByCollection',
  ] as const, get().gives<{ list: CollectedTemplate[] }>()),
  'app/tmplmall/queryUniversityTmplListByRegion': get({ ...paging, region: text }).gives<{ page: ListPage<UniversityPair> }>(),
  ...each(
    ['app/tmplmall/queryUniversityTmplListByUniversityIdLogin', 'app/tmplmall/queryUniversityTmplListByUniversityId'],
    get({ ...paging, schoolId: id }).gives<{
      page: ListPage<UniversityPair>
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
    universityTmplTemp: {
      id: string
      schoolName: string
      universityMotto: string
      universityTmplBg1: string
      universityTmplBg2: string
    }
  }>(),

  // As a Word document
  'ignore/toPdf/resumeToWord/v2/:id': get({ from: optional(text) }).gives<{ response: { result: { token: string } } }>(),
  'ignore/toPdf/downWordResume/:token': get().gives<{ response: { result: { status: 'Failed' | 'Doing' | 'Done', fileurl?: string, name?: string } } }>(),

  // Only callers outside this app send these.
  'app/modulecases/tmplresume/getTmplStyleCvChAndEn/:tmplId': get().gives<{ tmplResume: { tmplIdCh: number, tmplIdEn: number } }>(),
  'app/common/createTmplcvCoverimg': get({ id }).gives<{ shareCoverImg: string }>(),
  'modulecases/tmplmalhotkeywords/getHotKeyWordsTagList': get().gives<{ tmplmalHotKeywordsList: { name: string }[] }>(),
  'app/getResumeInfoById': get({ id }).gives<{ cv: Resume }>(),
  'app/resume/cvaicheckadvice/getCheckAdviceByResumeId/:id': get().gives<{ list: Advice[] }>(),
  'app/resume/cvscorepersonnum/getCvScoreRank/:score': get().gives<{ cvScorePersonNum: { allPersonNum: number, nowPersonNum: number } }>(),
  'app/cv/getEduByCvId': get({ resumeId: id }).gives<{ list: SectionItem[] }>(),
  'resume/cveducationexperience/getInfoByCvId/:resumeId': get().gives<{ list: SectionItem[] }>(),
  'app/cv/getCvCertListByResumeId': get({ resumeId: id }).gives<{ cvCertInfoEntityList: SectionItem[] }>(),
  'app/cv/getCustomItemInfo': get({ resumeId: id, customModuleId: id }).gives<{ customInfoEntity: SectionItem | undefined }>(),
  /** 0 means all. */
  'app/modulecases/tmplstyle/getTmplstyleListByClass': get({ classId: id }).gives<{ list: StyleTemplate[] }>(),
}
export default resumesCalls

declare module '.' {
  interface Calls extends All<typeof resumesCalls> {}
}
