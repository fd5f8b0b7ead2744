import type { TestKind } from '../records'

/** Values of `kind` and `linkId` in personality tests. */
export const testKinds = { mbti: 1, holland: 2 } as const
/** What schools can assign to their students as homework. */
export const homeworkKinds = { ...testKinds, careerPlan: 3 } as const

/** Values of `status` in personality tests. */
export const testStates = {
  unfinished: 0,
  submitted: 1,
  /** The report is unlocked. */
  unlocked: 2,
} as const

/** Values of `status` in reports. */
export const reportStates = { beingWritten: 1, done: 2 } as const

interface Test {
  kind: TestKind
  /** The value of `testType` in page addresses. */
  testType: 'mbti' | 'holland'
  title: string
  goodsName: string
  questions: number
  /** The pages with the questions and with the report. */
  page: string
  report: string
}

/** The two personality tests. */
export const tests: Record<TestKind, Test> = {
  1: {
    kind: testKinds.mbti,
    testType: 'mbti',
    title: 'MBTI职业性格测评',
    goodsName: 'MBTI报告解锁',
    questions: 93,
    page: '/pages/personality/mbti',
    report: '/pages/personality/mbtiReport',
  },
  2: {
    kind: testKinds.holland,
    testType: 'holland',
    title: '霍兰德职业兴趣测评',
    goodsName: '霍兰德报告解锁',
    questions: 91,
    page: '/pages/personality/holland',
    report: '/pages/personality/hollandReport',
  },
}

/** The text of a shared link to a test. */
export const testShareText = ({ title }: Pick<Test, 'title'>) => `快来体验${title}AI增强版`

/** Values of `largeModelId`, which selects the version of a report. */
export const reportVersionIds = { standard: 1, detailed: 2, encouraging: 3 } as const
/** Versions of a report. Prices are in yuan. */
export const reportVersions = [
  { id: reportVersionIds.standard, name: '标准', price: 18 },
  { id: reportVersionIds.encouraging, name: '鼓励', price: 18 },
  { id: reportVersionIds.detailed, name: '详细', price: 20 },
]

export const priceNote = `答题免费，看报告${Math.min(...reportVersions.map(({ price }) => price))}元起`

export const reportVersion = (largeModelId?: number) =>
  reportVersions.find(({ id }) => id === largeModelId) ?? reportVersions[0]

/** Fills the placeholders of a text such as "还有{count}次". */
export const fillPlaceholders = (text: string, values: Record<string, string | number>) =>
  text.replace(/\{(\w+)\}/g, (placeholder, name: string) => String(values[name] ?? placeholder))
