import { listSign, plainLines } from '@domain/richText'

const demandsHead = /^[^\p{L}\n\r\u2028\u2029]*(?:我们希望你|(?:任职|岗位|职位|招聘)?(?:要求|资格|条件)|requirements|qualifications)[^\p{L}\n\r\u2028\u2029]*$/imu
const nextHead = /^[^\p{L}\n\r\u2028\u2029]*(?:你会得到|你会做什么|我们提供|(?:福利|薪资|薪酬|工作|岗位|职位)?(?:待遇|福利|职责|内容|时间|地点|描述)|benefits|responsibilities|what we offer)[^\p{L}\n\r\u2028\u2029]*$/imu

/** Many write on behind a heading: 任职要求：能适应倒班. */
const headInLine = /(?<=^|[\s。；;【])((?:任职|岗位|职位|招聘|工作|福利|薪资|薪酬)?(?:要求|资格|条件|待遇|福利|职责|内容|时间|地点|描述))[：:】]/gm

const mark = new RegExp(`^(?:\\s|${listSign})*(?:[（(]?\\d{1,2}[.．、)）]|[\\u2460-\\u2473])?\\s*`)

/**
 * Lines of a description that say what somebody must be able to do: those below a heading of that kind, where there is
 * one. A number at their beginning is theirs where no dot follows it.
 */
export function requirementsIn(description: string) {
  const text = plainLines(description).replace(headInLine, '\n$1\n')
  const [, demands] = text.split(demandsHead)
  return (demands?.split(nextHead)[0] ?? text)
    .split(/[\n；;。]/)
    .map(line =>
      line
        .replace(mark, '')
        .replace(/^(?:经验|能力|技能)(?:要求)?[：:]\s*/, '')
        .replace(/^(?:我们)?(?:希望|要求)你?/, '')
        .trim()
        .replace(/[，,]$/, ''),
    )
    .filter(
      line =>
        line.length >= 5
        && line.length <= 32
        && /熟悉|掌握|熟练|能够|会使用|了解|持有|经验|具备|善于|擅长|能力|experience|skills?|able to|familiar|knowledge/i.test(
          line,
        ),
    )
    // What would be nice to have isn't demanded.
    .filter(line => !/优先|加分|更佳|更好|者佳|为佳|没有也|可以(?:再|来了)?学|不要求|无需|不限|preferred|a plus|nice to have|not required/i.test(line))
    // A licence is shown, not told of.
    .filter(line => !/学历|硕士|本科|大专|年龄|经验[：:]?\d|薪|五险|双休|(?<!认)证(?:书|$|[在者，、])/.test(line))
    // So are years: 有三年相关经验，能带新人 asks for somebody who can do that.
    .map(line => line
      .replace(/^[^，,]*(?<!少)年(?:及?以[上内])?的?(?:相关|工作|从业)*经验[^，,]*(?:[，,]|$)/, '')
      .replace(/^(?:其中|至少|具?有|具备)*[\d一二两三四五六七八九十\-~至到]+年(?:及?以[上内])?的?\s*|^\d+\+? years? of /i, ''))
    .filter(Boolean)
}
