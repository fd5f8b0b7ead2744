/** The scores of a career report, in the order of its chart. */
export const reportAxes = [
  { key: 'eduCompSc', name: '教育竞争力' },
  { key: 'cogSc', name: '认知维度' },
  { key: 'careePerSc', name: '职业性格' },
  { key: 'cvSc', name: '简历制作得分' },
  { key: 'profSkillSc', name: '专业技能' },
  { key: 'certSc', name: '证书资质' },
  { key: 'projCompSc', name: '项目竞争力' },
  { key: 'internCompSc', name: '实习竞争力' },
] as const

export type AxisKey = typeof reportAxes[number]['key']
type AxisName = typeof reportAxes[number]['name']

export interface ReportAxis {
  key: AxisKey
  name: AxisName
  score: number
  /** The facts on which the score is based, in words. */
  counted: string
}

/** The note below the scores: users needn't always improve a low score. */
export const scoreNote = '这里只数写着的和答过的，分低的不一定要补。'

export interface ReportPart { title: string, text: string, items: string[] }

export interface ReportStage { title: string, items: string[] }

/** Everything that a career report shows: its texts and its scores. */
export interface ReportContent {
  date: string
  /** The user's name, school and degree, from the resume. */
  owner: { userName: string, schoolName: string, degree: string }
  job: string
  major: string
  industry: string
  axes: ReportAxis[]
  /**
   * Holland interests, the strongest first. `wanted` are those that suit the job, `all` are the user's own with their
   * scores.
   */
  interests: { wanted: string[], all: { name: string, score: number }[] }
  parts: ReportPart[]
  stages: ReportStage[]
  tests: { name: string, right: number }[]
  note: string
  talk: TalkFacts
}

/** Additional facts for the exported slides. */
export interface TalkFacts {
  /** One line each about the major, the industry and the job. */
  intros: string[]
  /** A typical day in the job, and the job's main drawback. */
  day: string
  bad: string
  /** The user's achievements: lines of the resume that contain figures. */
  done: { text: string }[]
  /** Starting salaries by size of the city, in thousands of yuan a month. `isOwn` marks the user's own city. */
  pay: { name: string, from: number, to: number, isOwn: boolean }[]
}

/** Advice on what the user should do first, with the score of the report that this would improve. */
export interface ReportAdvice { name: AxisName, score: number, text: string }
