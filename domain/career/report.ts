/** What a career report measures, in the order of its chart, and under which name each score travels. */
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
  /** What the score was counted from. */
  counted: string
}

/** Stands below the scores: not each low one is a lack. */
export const scoreNote = '这里只数写着的和答过的，分低的不一定要补。'

export interface ReportPart { title: string, text: string, items: string[] }

export interface ReportStage { title: string, items: string[] }

/** What a report tells beside its scores. */
export interface ReportContent {
  date: string
  /** Whose it is, as the resume has it. */
  owner: { userName: string, schoolName: string, degree: string }
  job: string
  major: string
  industry: string
  axes: ReportAxis[]
  /** The interests that the job uses, the most wanted first, and all of the user's own. */
  interests: { wanted: string[], all: { name: string, score: number }[] }
  parts: ReportPart[]
  stages: ReportStage[]
  tests: { name: string, right: number }[]
  note: string
  talk: TalkFacts
}

/** What the slides show beside the report: their speaker talks of it aloud. */
export interface TalkFacts {
  /** What major, industry and job are, in a line each. */
  intros: string[]
  day: string
  bad: string
  /** Lines of the resume that count something. */
  done: { text: string }[]
  /** The first pay by size of city, in thousands a month; the own city's is marked. */
  pay: { name: string, from: number, to: number, isOwn: boolean }[]
}

/** What to do first, and the score that it belongs to. */
export interface ReportAdvice { name: AxisName, score: number, text: string }
