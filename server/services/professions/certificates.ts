import { lazy } from '../../utils/lazy'
import { jobDataByKey } from './jobData'
import { searchKey } from './jobsMeant'

const isKnown = (kind: 'certificates' | 'tools') => {
  const names = lazy(() => new Set([...jobDataByKey().values()].flatMap(work => work[kind].map(searchKey))))
  return (name: string) => names().has(searchKey(name))
}

const isKnownCertificate = isKnown('certificates')
/** How people write certificates and exams: "低压电工证" and "二建已过", but not "审核原始凭证" or "三级甲等医院". */
const certificatePatterns = [
  // By their endings: 初级会计职称, 中式烹调师
  /(?:[^凭单签验认论公保取举用]证书?|资格|职称|[从执]业|[^老讲导教]师|级[电焊社]工|[一二三四五十]级)(?=[（(]|已?通?过?$)/,
  // Short forms: 初级会计, 一建, N2
  /^(?:[初中]级会计|[一二][建造]|[CN][1-3])(?=[（(]|已?通?过?$)/,
  // 通过法考, 护考已过
  /^已?通?过.*[法护格]考试?(?=[（(]|$)|[法护格]考试?已?通?过$/,
  // 英语六级, 普通话二甲
  /[四六八]级|专[四八]|[甲乙]等(?!医)|普通话.*[一二级][甲乙]|BEC.*级|日语.{0,4}N/,
  // Unique names
  /雅思|托福|教资|软考|驾照|驾驶证|CET|TEM-\d|IELTS|TOEFL|JLPT|CATTI|ISTQB|CPA(?!P)|CFA|ACCA|[Cc]ertif/,
]

/** Whether a name is that of a certificate or an exam: 中式烹调师, PMP, CET-6. */
export const isCertificate = (name: string) =>
  isKnownCertificate(name) || certificatePatterns.some(form => form.test(name))
/** Whether a name is that of a tool: MySQL, Premiere. */
export const isTool = isKnown('tools')
