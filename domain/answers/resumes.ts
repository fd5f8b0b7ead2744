/*
 * Types the answers to calls about resumes: their sections and entries, templates, photos, checks,
 * sharing and export. Paths that handle section entries are grouped by action in `EntryPaths`, and
 * `EntryAnswers` gives each group one answer shape. `ResumesAnswers` then extends that result and
 * lists the remaining paths one by one. A new path for an entry therefore belongs in one of the
 * groups, while a path with a shape of its own belongs in the last interface.
 */
import type { ListPage } from '.'
import type { CvBasic, Lang, ListedResume, MallTemplate, ModuleRow, Photo, Region, Resume, SectionItem, SkillEntry, StylePair, TagBusiness, TemplateSample, UniversityPair } from '../records'
import type { Advice, AdviceRow } from '../resumes/advice'
import type { Case, CaseClass, FillTip } from '../resumes/cases/index'
import type { CollectedTemplate, UniversityTemplate } from '../resumes/paper/university'

/** How the entries of all kinds of section are kept: see `domain/resumes/sections`. */
export interface EntryPaths {
  /**
   * Paths that create an entry and answer with it as `data`. Older and `V2` paths stand side by
   * side and share that answer, but the two sets don't match: `addCertInfo` has no `V2` form, and
   * `addSkillInfoV2` has no older one. Adding or removing `V2` in code would therefore give a path
   * outside this union for those two kinds.
   */
  add: 'app/cv/addEducationExperience'
    | 'app/cv/addPracticeExperience'
    | 'app/cv/addProjectExperience'
    | 'app/cv/addResearchExperience'
    | 'app/cv/addPioneerExperience'
    | 'app/cv/addSchoolyardActivity'
    | 'app/cv/addCustomInfo'
    | 'app/cv/addCertInfo'
    | 'app/cv/addPersonalInfo'
    | 'app/cv/addEducationExperienceV2'
    | 'app/cv/addPracticeExperienceV2'
    | 'app/cv/addProjectExperienceV2'
    | 'app/cv/addResearchExperienceV2'
    | 'app/cv/addPioneerExperienceV2'
    | 'app/cv/addSchoolyardActivityV2'
    | 'app/cv/addCustomInfoV2'
    | 'app/cv/addSkillInfoV2'
    | 'app/cv/addPersonalInfoV2'
  /**
   * These answer `void`, so the changed entry does not come back and a caller that needs it has to
   * use its own copy or read it again. The names follow no single pattern
   * (`updateCvEducationById`, but `updatePracticeExperience`), so a path can't be built from the
   * name of a section; it has to be picked from this union.
   */
  update: 'app/cv/updateCvEducationById'
    | 'app/cv/updatePracticeExperience'
    | 'app/cv/updateProjectExperience'
    | 'app/cv/updateResearchExperience'
    | 'app/cv/updatePioneerExperience'
    | 'app/cv/updateSchoolyardActivity'
    | 'app/cv/updateCustomInfo'
    | 'app/cv/updateCvCertById'
    | 'app/cv/updateCvSkillOrCertById'
    | 'app/cv/updateSkillInfoById'
    | 'app/cv/updatePersonalInfoById'
  /**
   * The answer is `{ experience: ... }` for all kinds of section, even for a certificate or a
   * skill. Its value may be undefined, so a caller must handle an entry that isn't found before it
   * reads any field. `updateCvSkillOrCertById` has no counterpart in this group.
   */
  read: 'app/cv/getCvEducationByResumeIdAndId'
    | 'app/cv/getCvPracticeByResumeIdAndId'
    | 'app/cv/getCvProjectByResumeIdAndId'
    | 'app/cv/getResearchByResumeIdAndId'
    | 'app/cv/getPioneerByResumeIdAndId'
    | 'app/cv/getCvSchoolyardByResumeIdAndId'
    | 'app/cv/getCvCustomInfoByResumeIdAndId'
    | 'app/cv/getCvCertById'
    | 'app/cv/getSkillInfoByResumeIdAndId'
    | 'app/cv/getPersonalInfoByResumeIdAndId'
  /**
   * Personal info has paths to add, update and read but none here, so code that handles all kinds
   * of section alike can't assume that a move exists. The answer is `void`, which means that the
   * new order isn't sent back.
   */
  move: 'app/cv/updateMoveEducationExperience'
    | 'app/cv/updateMovePracticeExperience'
    | 'app/cv/updateMoveProjectExperience'
    | 'app/cv/updateMoveResearchExperience'
    | 'app/cv/updateMovePioneerExperience'
    | 'app/cv/updateMoveSchoolyardActivity'
    | 'app/cv/updateMoveCustomInfo'
    | 'app/cv/updateMoveCertInfo'
    | 'app/cv/updateMoveSkillOrCert'
  /**
   * Covers fewer kinds than `move`: certificates and `SkillOrCert` are missing here. The custom
   * kind alone has a parameter in its path, `:customModuleId`, so it needs that id filled in where
   * the other six are fixed strings. `sortCvSkillOrCertSon` is declared separately in
   * `ResumesAnswers`.
   */
  sort: 'app/cv/sortEducationExperience'
    | 'app/cv/sortPracticeExperience'
    | 'app/cv/sortProjectExperience'
    | 'app/cv/sortResearchExperience'
    | 'app/cv/sortPioneerExperience'
    | 'app/cv/sortSchoolyardActivity'
    | 'app/cv/sortCustomInfo/:customModuleId'
}

/**
 * Turns the groups of paths into one object type with a property per path. For example,
 * `'app/cv/addCertInfo'` is in `add`, so its answer is `{ data: SectionItem }`, while
 * `'app/cv/updateMoveCertInfo'` is in `move` and gives `void`. The groups must not overlap: a path
 * in both `add` and `read` would get the intersection of both answers, and so have to carry `data`
 * and `experience` at once. The keys are known literals, which lets an interface extend this type.
 */
type EntryAnswers
  = & Record<EntryPaths['add'], { data: SectionItem }>
    & Record<EntryPaths['read'], { experience: SectionItem | undefined }>
    & Record<EntryPaths['update' | 'move' | 'sort'], void>

/**
 * Redeclaring an inherited entry path here with an incompatible answer is a type error. Export to
 * Word takes two steps: `resumeToWord` gives a `token`, and `downWordResume/:token` reports
 * `status`. Both wrap their data in `response.result`, unlike the PDF paths, which answer `url`
 * and `name` directly. `fileurl` and `name` are optional whatever the status, so checking for
 * `'Done'` doesn't narrow them and they need their own check. `getSharedCv` leaves out the owner's
 * `userId`, the score and some other fields, so its `resume` can't stand in for a full `Resume`.
 */
export interface ResumesAnswers extends EntryAnswers {
  'app/orderByTimeDesc/:id': void
  'app/changeCvTmpl/:tmplId/:id': void
  'app/cv/updateCvBasicInfo': void
  'app/cv/updateCvBasicInfoAllowNull': void
  'app/cv/updateCvBasicInfoByResumeId': void
  'app/cv/saveHeadPhoto': void
  'app/cv/myPhotoList': { list: Photo[] }
  'app/cv/deleteMyPhoto/:id': void
  'app/common/getCvFillTipsByParentId': { cvFillTipsEntityList: FillTip[] }
  'app/common/getCvModuleCasesClass': { cvModuleCasesEntityList: CaseClass[] }
  'app/common/getCvModuleCasesByParentId': { total: number, cvModuleCasesEntityList: (Case & { agree: number, allAgree: number })[] }
  'app/common/giveLike': void
  'app/common/cancelLike': void
  'app/checkCvDownNum': { ifDown: boolean }
  'app/ignore/toPdf/resumeToPdfApp/V3/:id': { url: string, name: string }
  'ignore/toPdf/app/resumeImgReviewDown/v3': { url: string, name: string }
  'ignore/toPdf/app/resumeImgReview': { url: string, name: string }
  'ignore/toPdf/app/resumeImgReview/v2': { url: string, name: string }
  'app/ignore/toPdf/resumeToPdfTemp/V3/:id': { cvName: string }
  'app/ignore/toPdf/resumeToPdfTemp/:id': { cvName: string }
  'ignore/toPdf/resumeToPdfTemp/:id': { cvName: string }
  'app/email/sendemail/sendCvToEmail': void
  'app/common/tmplMallListByPage': { tmplResumeList: MallTemplate[] }
  'app/common/getTmplMallListByKeyWordV2': { tmplResumeList: MallTemplate[] }
  'app/common/notLoginTmplMallListByPage': { tmplResumeList: MallTemplate[] }
  'app/common/getRecommendTmplMallListV2': { tmplResumeList: MallTemplate[] }
  'app/modulecases/tmplresume/getHotTmplResume': { tmplResumeList: MallTemplate[] }
  'app/common/getRecommendTmplMallListByTitle': { tmplResumeList: MallTemplate[] }
  'modulecases/tmplmalindustry/getIndustryInfo': { industryList: { industryId: number, industryName: string }[] }
  'modulecases/tmplmalquarters/getQuarterInfo': { quarterList: { jobId: number, jobName: string }[] }
  'app/tmplmall/getTmplMallListHome': { page: ListPage<StylePair> }
  'app/tmplmall/getTmplMallListHomeNoLogin': { page: ListPage<StylePair> }
  'app/common/getTmplResumeInfoLogin': { resume: TemplateSample, tmplResumeBasicEntity: CvBasic }
  'app/common/getTmplResumeInfo': { resume: TemplateSample, tmplResumeBasicEntity: CvBasic }
  'app/modulecases/tmplresume/getTmplStyleCvChAndEn/:tmplId': { tmplResume: { tmplIdCh: number, tmplIdEn: number } }
  'app/common/createTmplcvCoverimg': { shareCoverImg: string }
  'app/common/addLikeNub': void
  'app/common/cancelLikeNub': void
  'app/common/addCollectNub': void
  'app/common/cancelCollectNub': void
  'app/common/addUseNub': void
  'app/common/getMyTmplCollectByPage': { page: ListPage<MallTemplate> }
  'app/common/giveLikeToTmpl': void
  'app/common/cancleLikeToTmpl': void
  'app/common/collectToTmpl': void
  'app/common/cancleCollectToTmpl': void
  'app/cv/getCvModuleHasAdd': { cvModuleEntityList: ModuleRow[] }
  'app/cv/getCvModuleNotAdd': { cvModuleEntityList: ModuleRow[] }
  'app/cv/getCvModuleHasAddNoEdu': { cvModuleEntityList: ModuleRow[] }
  'app/cv/getCvModuleNotAddNoEdu': { cvModuleEntityList: ModuleRow[] }
  'app/cv/updateResumeModule': void
  'app/cv/addResumeModule': { cvModule: ModuleRow }
  'app/cv/updateMoveResumeModule': void
  'modulecases/tmplmalhotkeywords/getHotKeyWordsTagList': { tmplmalHotkeywordsList: { name: string }[] }
  'app/common/getTopCvTags': { list: { name: string, classify: number }[] }
  'app/common/getMyCvTags': { list: TagBusiness[] }
  'app/common/saveTagBusiness': { tagBusiness: TagBusiness }
  'app/common/deleteTagBusiness': void
  'app/cv/getMyResumeList': { ifSetDefaultCv: 0 | 1 | 2 | 3, langChn: number, langEng: number, list: ListedResume[] }
  'app/cv/getMyResumeListFromCvList': { ifSetDefaultCv: 0 | 1 | 2 | 3, langChn: number, langEng: number, list: ListedResume[] }
  'app/getMyResumeList': { ifSetDefaultCv: 0 | 1 | 2 | 3, langChn: number, langEng: number, list: ListedResume[] }
  'app/cv/chooseDefaultResume': void
  'app/cv/updateDefaultResume': void
  'app/cv/updateDefaultResumeFromDel': void
  'app/cv/updateDefaultResumeByDel': void
  'app/user/perfectRecommentdInfo': void
  'app/cv/addResume': { id: number }
  'app/newTransResumeInfo': { resumeId: number }
  'app/parsingCv': { id: number, lang: Lang }
  'app/cv/copyCv': { id: number }
  'app/copyCvReturnId/:id': { id: number }
  'app/cv/getCvInfo': { resume: Resume }
  'app/cv/getCvBasicInfo': { cvBasicEntity: CvBasic }
  'app/cv/updateResumeEntity': void
  'app/updateResumeEntity': void
  'app/resume/cvaicheckadvicemodule/queryCheckAdviceByModule/:id': { list: AdviceRow[], fraction: number, adviceNum: number, cvScorePersonNum: { allPersonNum: number, nowPersonNum: number } }
  'app/resume/cvaicheckadvice/getCheckAdviceByResumeId/:id': { list: Advice[] }
  'app/resume/cvaicheckadvice/aiCheck/:id/:kind': void
  'app/resume/cvscorepersonnum/getCvScoreRank/:score': { cvScorePersonNum: { allPersonNum: number, nowPersonNum: number } }
  'app/modulecases/tmplresume/applyBigCowCv': void
  'app/cv/getCvEducationByResumeId': { cvEducationExperienceEntityList: SectionItem[] }
  'app/cv/getEduByCvId': { list: SectionItem[] }
  'resume/cveducationexperience/getInfoByCvId/:resumeId': { list: SectionItem[] }
  'app/cv/getCvCertListByResumeId': { cvCertInfoEntityList: SectionItem[] }
  'app/cv/getCustomItemInfo': { customInfoEntity: SectionItem | undefined }
  'app/cv/getSharedCv': { resume: Omit<Resume, 'userId' | 'ranking' | 'score' | 'keptAfter' | 'tmplId'>, cvBasicEntity: CvBasic, ifUse: boolean }
  'app/cv/useSharedCv': { id: number }
  'app/cv/addSkillOrCert': void
  'app/cv/insertSkillOrCert': { cvSkillorcertInfo: SkillEntry }
  'app/cv/updateCvSkillOrCertSonById': void
  'app/cv/deleteSkillOrCert': void
  'app/cv/sortCvSkillOrCertSon': void
  'modulecases/universitytmpl/getUniversityTmplListByUniversityId/:id': { universityTmplList: UniversityTemplate[], schoolInfo: { id: number, schoolName: string } | undefined }
  'modulecases/universitytmpl/getUniversityTmplListByUniversityName': { universityTmplList: UniversityTemplate[], schoolInfo: { id: number, schoolName: string } | undefined }
  'app/modulecases/tmplstyle/getStyleAndUniversityTmplListByCollection': { list: CollectedTemplate[] }
  'app/tmplmall/queryUniversityTmplListByRegion': { page: ListPage<UniversityPair> }
  'app/tmplmall/queryUniversityTmplListByUniversityIdLogin': { page: ListPage<UniversityPair>, schoolInfo: { id: number, schoolName: string } }
  'app/tmplmall/queryUniversityTmplListByUniversityId': { page: ListPage<UniversityPair>, schoolInfo: { id: number, schoolName: string } }
  'app/tmplmall/getBasicsUniversityTmplList': { universityTmplList: UniversityPair[] }
  'tmplmall/getUniversityTmplHomeByRand': { universityTmplHomeList: UniversityPair[] }
  'common/schoolinfo/getSchoolListByRegionAndProvince': { regionList: Region[] }
  'app/upload/uploadUniversityBg': { universityBg1: string, universityBg2: string }
  'app/upload/saveUniversityTmplTemp': { universityTmplTemp: { id: string } }
  'app/tmplmall/getCustomTmplInfo': { universityTmplTemp: { id: string, schoolName: string, universityMotto: string, universityTmplBg1: string, universityTmplBg2: string } }
  'ignore/toPdf/resumeToWord/v2/:id': { response: { result: { token: string } } }
  'ignore/toPdf/downWordResume/:token': { response: { result: { status: 'Failed' | 'Doing' | 'Done', fileurl?: string, name?: string } } }
}
