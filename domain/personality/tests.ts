import type { TestKind } from '../records'

interface Test {
  kind: TestKind
  /** As addresses name it. */
  testType: 'mbti' | 'holland'
  title: string
  goodsName: string
  questions: number
  /** Where it is answered, and where its report is read. */
  page: string
  report: string
}

/** Both tests. What differs between them stands here; their pages are the same. */
export const tests: Record<TestKind, Test> = {
  1: {
    kind: 1,
    testType: 'mbti',
    title: 'MBTI职业性格测评',
    goodsName: 'MBTI报告解锁',
    questions: 93,
    page: '/pages/personality/mbti',
    report: '/pages/personality/mbtiReport',
  },
  2: {
    kind: 2,
    testType: 'holland',
    title: '霍兰德职业兴趣测评',
    goodsName: '霍兰德报告解锁',
    questions: 91,
    page: '/pages/personality/holland',
    report: '/pages/personality/hollandReport',
  },
}

/** What friends read who are invited to one. */
export const invitationTo = ({ title }: Pick<Test, 'title'>) => `快来体验${title}AI增强版`

/** The versions of a report with their prices in yuan. The second one encourages, the last one leaves nothing out. */
export const reportVersions = [
  { id: 1, name: '标准', price: 18 },
  { id: 3, name: '鼓励', price: 18 },
  { id: 2, name: '详细', price: 20 },
]

export const priceNote = `答题免费，看报告${Math.min(...reportVersions.map(({ price }) => price))}元起`

export const versionOf = (largeModelId?: number) =>
  reportVersions.find(({ id }) => id === largeModelId) ?? reportVersions[0]

export const workYears = ['在校生', '1年以内', '1-3年', '3-5年', '5-10年', '10年以上']

/** Puts values into the places that bear their names: "还有{count}次". */
export const filledIn = (text: string, values: Record<string, string | number>) =>
  text.replace(/\{(\w+)\}/g, (place, name: string) => String(values[name] ?? place))
