/**
 * The eleven kinds of sections in a resume. The table below describes each of them, for forms, cards, API endpoints and
 * the printed resume.
 */
export type SectionKey = 'education' | 'practice' | 'project' | 'research' | 'pioneer' | 'schoolyard' | 'custom' | 'cert' | 'skillOrCert' | 'skill' | 'personal'

/** A value for Chinese and one for English resumes. */
export type Bilingual<T = string> = readonly [T, T]

interface Row {
  /** The field that contains an entry in API responses. */
  entity: string
  /** Suggested titles. The first one is the default. */
  titles: Bilingual<readonly string[]>
  /** What the section contains: dated entries, certificates, groups of skills, or one text. */
  form: 'dated' | 'cert' | 'groups' | 'text'
  /**
   * The fields of an entry's heading: the company, department and title of a job, or the name, college and major of a
   * school.
   */
  name: string
  department?: string
  role?: string
  /** The text to show if the entry's name is missing. */
  placeholder: Bilingual
  /** The field with the description, as rich text. Groups of skills have none: ''. */
  text: string
  /** All fields that a user can write, the rich text included. */
  fields: readonly string[]
  /** The API endpoints for the entries of the section. */
  paths: {
    add?: string
    /** Creates an empty entry. It is hidden until `update` saves some content. */
    addBlank?: string
    update: string
    read?: string
    /** Swaps two adjacent entries. */
    move?: string
    /** Saves the order of all entries. */
    sort?: string
  }
}

/** Values of `ResumeSection.delFlag`. */
export const sectionStates = {
  shown: 1,
  /** The user has removed the section, but can add it again. */
  hidden: 0,
  deleted: -1,
  /** A new custom section without entries. The section is shown as soon as it has one. */
  empty: -2,
} as const

const period = ['startTime', 'endTime', 'ifNow', 'city'] as const

const rows = {
  education: {
    entity: 'cvEducationExperienceEntity',
    titles: [['教育经历', '教育背景', '学习经历', '学历背景'], ['EDUCATION']],
    form: 'dated',
    name: 'schoolName',
    department: 'collegeName',
    role: 'specialtyName',
    placeholder: ['学校名称', 'Name of University'],
    text: 'honor',
    fields: ['schoolName', 'collegeName', 'specialtyName', 'educationBackground', 'ifFulltime', 'rankingType', 'my', 'total', 'honor', ...period],
    paths: {
      add: 'app/cv/addEducationExperience',
      addBlank: 'app/cv/addEducationExperienceV2',
      update: 'app/cv/updateCvEducationById',
      read: 'app/cv/getCvEducationByResumeIdAndId',
      move: 'app/cv/updateMoveEducationExperience',
      sort: 'app/cv/sortEducationExperience',
    },
  },
  practice: {
    entity: 'cvPracticeExperienceEntity',
    titles: [['实习工作经历', '工作经历', '实习经历', '实践经历', '兼职经历', '校外经历'], ['WORK EXPERIENCE', 'INTERNSHIP EXPERIENCE', 'PROFESSIONAL EXPERIENCE']],
    form: 'dated',
    name: 'companyName',
    department: 'bumenName',
    role: 'jobName',
    placeholder: ['公司名称', 'Company Name'],
    text: 'jobDescription',
    fields: ['companyName', 'bumenName', 'jobName', 'jobDescription', ...period],
    paths: {
      add: 'app/cv/addPracticeExperience',
      addBlank: 'app/cv/addPracticeExperienceV2',
      update: 'app/cv/updatePracticeExperience',
      read: 'app/cv/getCvPracticeByResumeIdAndId',
      move: 'app/cv/updateMovePracticeExperience',
      sort: 'app/cv/sortPracticeExperience',
    },
  },
  project: {
    entity: 'cvProjectExperienceEntity',
    titles: [['项目经历'], ['PROJECTS']],
    form: 'dated',
    name: 'projectName',
    role: 'roleInProject',
    placeholder: ['项目名称', 'Project Name'],
    text: 'projectDescription',
    fields: ['projectName', 'roleInProject', 'projectDescription', ...period],
    paths: {
      add: 'app/cv/addProjectExperience',
      addBlank: 'app/cv/addProjectExperienceV2',
      update: 'app/cv/updateProjectExperience',
      read: 'app/cv/getCvProjectByResumeIdAndId',
      move: 'app/cv/updateMoveProjectExperience',
      sort: 'app/cv/sortProjectExperience',
    },
  },
  research: {
    entity: 'cvResearchExperienceEntity',
    titles: [['研究经历', '科研经历', '学术研究'], ['RESEARCH']],
    form: 'dated',
    name: 'researchName',
    role: 'roleInResearch',
    placeholder: ['研究名称', 'Research Name'],
    text: 'researchDescription',
    fields: ['researchName', 'roleInResearch', 'researchDescription', ...period],
    paths: {
      add: 'app/cv/addResearchExperience',
      addBlank: 'app/cv/addResearchExperienceV2',
      update: 'app/cv/updateResearchExperience',
      read: 'app/cv/getResearchByResumeIdAndId',
      move: 'app/cv/updateMoveResearchExperience',
      sort: 'app/cv/sortResearchExperience',
    },
  },
  pioneer: {
    entity: 'cvPioneerExperienceEntity',
    titles: [['创业经历'], ['ENTREPRENEURSHIP']],
    form: 'dated',
    name: 'pioneerName',
    role: 'roleInPioneer',
    placeholder: ['公司名称', 'Company Name'],
    text: 'pioneerDescription',
    fields: ['pioneerName', 'roleInPioneer', 'pioneerDescription', ...period],
    paths: {
      add: 'app/cv/addPioneerExperience',
      addBlank: 'app/cv/addPioneerExperienceV2',
      update: 'app/cv/updatePioneerExperience',
      read: 'app/cv/getPioneerByResumeIdAndId',
      move: 'app/cv/updateMovePioneerExperience',
      sort: 'app/cv/sortPioneerExperience',
    },
  },
  schoolyard: {
    entity: 'cvSchoolyardActivityEntity',
    titles: [['组织及活动经历', '活动经历', '组织经历', '校内经历', '校内任职', '公益活动', '志愿者经历', '培训经历'], ['LEADERSHIP/EXTRACURRICULARS']],
    form: 'dated',
    name: 'activityName',
    department: 'bumenName',
    role: 'roleInActivity',
    placeholder: ['活动组织名称', 'Organization/Activity Name'],
    text: 'activityDescription',
    fields: ['activityName', 'bumenName', 'roleInActivity', 'activityDescription', ...period],
    paths: {
      add: 'app/cv/addSchoolyardActivity',
      addBlank: 'app/cv/addSchoolyardActivityV2',
      update: 'app/cv/updateSchoolyardActivity',
      read: 'app/cv/getCvSchoolyardByResumeIdAndId',
      move: 'app/cv/updateMoveSchoolyardActivity',
      sort: 'app/cv/sortSchoolyardActivity',
    },
  },
  custom: {
    entity: 'customInfoEntity',
    titles: [['自定义'], ['CUSTOM']],
    form: 'dated',
    name: 'customName',
    role: 'customOne',
    placeholder: ['自定义名称', 'Custom Name'],
    text: 'description',
    fields: ['customModuleId', 'customName', 'customOne', 'description', ...period],
    paths: {
      add: 'app/cv/addCustomInfo',
      addBlank: 'app/cv/addCustomInfoV2',
      update: 'app/cv/updateCustomInfo',
      read: 'app/cv/getCvCustomInfoByResumeIdAndId',
      move: 'app/cv/updateMoveCustomInfo',
      sort: 'app/cv/sortCustomInfo/:customModuleId',
    },
  },
  cert: {
    entity: 'cvCertInfoEntity',
    titles: [['证书资质', '荣誉奖项', '获奖经历', '专业证书'], ['AWARDS & CERTIFICATES']],
    form: 'cert',
    name: 'cert',
    placeholder: ['证书名称', 'Certificate'],
    text: 'certDes',
    fields: ['cert', 'certDes', 'gmtGet'],
    paths: {
      add: 'app/cv/addCertInfo',
      update: 'app/cv/updateCvCertById',
      read: 'app/cv/getCvCertById',
      move: 'app/cv/updateMoveCertInfo',
    },
  },
  skillOrCert: {
    entity: 'cvSkillOrCertEntity',
    titles: [['技能/证书及其他'], ['SKILLS & CERTIFICATES']],
    form: 'groups',
    name: 'customName',
    placeholder: ['自定义名称', 'Custom Name'],
    text: '',
    fields: ['type', 'customName'],
    paths: {
      update: 'app/cv/updateCvSkillOrCertById',
      move: 'app/cv/updateMoveSkillOrCert',
    },
  },
  skill: {
    entity: 'cvSkillInfoEntity',
    titles: [['专业技能', '软件技能', '职业技能', '兴趣爱好'], ['TECHNICAL SKILLS']],
    form: 'text',
    name: 'description',
    placeholder: ['专业技能', 'Technical Skills'],
    text: 'description',
    fields: ['description'],
    paths: {
      addBlank: 'app/cv/addSkillInfoV2',
      update: 'app/cv/updateSkillInfoById',
      read: 'app/cv/getSkillInfoByResumeIdAndId',
    },
  },
  personal: {
    entity: 'cvPersonalInfoEntity',
    titles: [['个人总结', '个人优势', '个人评价', '自我评价'], ['PROFILE']],
    form: 'text',
    name: 'description',
    placeholder: ['个人总结', 'Profile'],
    text: 'description',
    fields: ['description'],
    paths: {
      add: 'app/cv/addPersonalInfo',
      addBlank: 'app/cv/addPersonalInfoV2',
      update: 'app/cv/updatePersonalInfoById',
      read: 'app/cv/getPersonalInfoByResumeIdAndId',
    },
  },
} as const satisfies Record<SectionKey, Row>

type PathOf<Paths, Action extends string> = Paths extends Record<Action, infer Path> ? Path : never
/** The endpoints for an action in all sections. */
export type EntryPath<Action extends keyof Row['paths']> = PathOf<typeof rows[SectionKey]['paths'], Action>

/** The fields that a user can write in the entries of a section. Without a parameter: in those of any section. */
export type EntryField<Key extends SectionKey = SectionKey> = typeof rows[Key]['fields'][number]

/** The values of fields that aren't texts. All other fields are strings. */
export interface CodeFields {
  educationBackground: number | ''
  ifFulltime: 0 | 1
  rankingType: number | ''
  customModuleId: number
  /** 1 for "至今": `endTime` is then ignored. */
  ifNow: 0 | 1
}
export type TextField = Exclude<EntryField, keyof CodeFields>

export interface Section extends Row {
  name: TextField
  department?: TextField
  role?: TextField
  text: TextField | ''
  fields: readonly EntryField[]
  paths: { update: EntryPath<'update'> } & { [Action in keyof Row['paths']]?: EntryPath<Action> }
}
export const sections: Record<SectionKey, Section> = rows

export const sectionKeys = Object.keys(sections) as SectionKey[]
/** The fields that an English resume shows: all except the college. */
export const fieldsInEnglish = (section: SectionKey) => sections[section].fields.filter(field => field !== 'collegeName')
export const isSectionKey = (key: unknown): key is SectionKey => typeof key === 'string' && Object.hasOwn(sections, key)

/** Whether a custom section still has its default title. */
export const isUntitled = (title: string) => /^(?:自定义(?:模块)?|CUSTOM)$/.test(title)

/** Maximum length of a section's title. */
export const titleLimit = (lang: 0 | 1) => lang ? 50 : 15
