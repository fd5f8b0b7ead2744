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
/** So many in words that count things: 两样, 三样. */
export const many = (count: number) => ['零', '一', '两', '三', '四', '五', '六', '七', '八', '九', '十'][count] ?? String(count)

export type AxisKey = typeof reportAxes[number]['key']
export type AxisName = typeof reportAxes[number]['name']

export interface ReportAxis {
  key: AxisKey
  name: AxisName
  score: number
  /** What the score was counted from. */
  counted: string
}

export const demandStates = { shown: '简历里有', named: '写了名字', missing: '补上或写明' }

/** How the demands were looked for: words can't tell that something is absent. */
export const demandNote = '这里按招聘里常见的中文说法查找。做过却没认出来的，写明是哪一次、结果怎样就行。'

/** Stands below the scores: not each low one is a lack. */
export const scoreNote = '分低的不一定都要补，先补什么看“先做这几件事”。'

/** One thing that the goal job asks for, and where the resume shows it. */
export interface Demand {
  kind: 'skill' | 'certificate' | 'degree'
  name: string
  /** Shown by something done, only named, or not there. */
  state: keyof typeof demandStates
  /** The entry and the line that show it. */
  place: string
  line: string
  /** How to close the gap, and by when. */
  next: string
  by: string
}

export interface ReportPart { title: string, text: string, items: string[] }

export interface ReportStage { title: string, until: string, items: string[] }

export interface WantedInterest { name: string, score: number, rank: number }

/** What a report tells beside its scores. */
export interface ReportContent {
  date: string
  /** Whose it is, as the resume has it. */
  owner: { userName: string, schoolName: string, degree: string }
  job: string
  major: string
  industry: string
  axes: ReportAxis[]
  demands: Demand[]
  /** The interests that the job uses, the most wanted first, and what the user's own say to them. */
  interests: { wanted: WantedInterest[], all: { name: string, score: number }[], text: string }
  parts: ReportPart[]
  stages: ReportStage[]
  /** When to look back; only students plan that far. */
  check: string
  /** What each test has shown, and the question that says most. */
  tests: { name: string, right: number, question: string, text: string }[]
  note: string
  talk: TalkFacts
}

/** What the slides show beside the report: their speaker talks of it aloud. */
export interface TalkFacts {
  /** Why this goal, in the speaker's own words. */
  reason: string
  /** What major, industry and job are, in a line each. */
  intros: string[]
  day: string
  bad: string
  /** Lines of the resume that count something, with the figure that stands out. */
  done: { figure: string, text: string }[]
  /** Something that was one thing before and another after. */
  change: { text: string, from: number, to: number } | null
  /** The first pay by size of city, in thousands a month; the own city's is marked. */
  pay: { name: string, from: number, to: number, isOwn: boolean }[]
  wish: number[]
  worry: string
  ways: string[]
}

/** What to do for one of the lowest scores; without a name where something else comes first. */
export interface ReportAdvice { name: AxisName | '', score: number, text: string }
