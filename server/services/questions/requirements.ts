import { listSign, plainLines } from '@domain/richText'

const requirementsHeading = /^[^\p{L}\n\r\u2028\u2029]*(?:我们希望你|(?:任职|岗位|职位|招聘)?(?:要求|资格|条件)|requirements|qualifications)[^\p{L}\n\r\u2028\u2029]*$/imu
const nextHeading = /^[^\p{L}\n\r\u2028\u2029]*(?:你会得到|你会做什么|我们提供|(?:福利|薪资|薪酬|工作|岗位|职位)?(?:待遇|福利|职责|内容|时间|地点|描述)|benefits|responsibilities|what we offer)[^\p{L}\n\r\u2028\u2029]*$/imu

/** Headings that are followed by text: 任职要求：能适应倒班. */
const headingInLine = /(?<=^|[\s。；;【])((?:任职|岗位|职位|招聘|工作|福利|薪资|薪酬)?(?:要求|资格|条件|待遇|福利|职责|内容|时间|地点|描述))[：:】]/gm

const bullet = new RegExp(`^(?:\\s|${listSign})*(?:[（(]?\\d{1,2}[.．、)）]|[\\u2460-\\u2473])?\\s*`)

/**
 * The requirements in a job description: the lines below a heading such as 任职要求, or all lines if there is none.
 * List numbers are removed, but not the number in 3年经验.
 */
export function requirementsIn(description: string) {
  const text = plainLines(description).replace(headingInLine, '\n$1\n')
  const [, requirements] = text.split(requirementsHeading)
  return (requirements?.split(nextHeading)[0] ?? text)
    .split(/[\n；;。]/)
    .map(line =>
      line
        .replace(bullet, '')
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
    // Leaves out what is only an advantage.
    .filter(line => !/优先|加分|更佳|更好|者佳|为佳|没有也|可以(?:再|来了)?学|不要求|无需|不限|preferred|a plus|nice to have|not required/i.test(line))
    // Leaves out degrees, certificates, age and pay, about which there is nothing to tell.
    .filter(line => !/学历|硕士|本科|大专|年龄|经验[：:]?\d|薪|五险|双休|(?<!认)证(?:书|$|[在者，、])/.test(line))
    // Removes years of experience: 有三年相关经验，能带新人 becomes 能带新人.
    .map(line => line
      .replace(/^[^，,]*(?<!少)年(?:及?以[上内])?的?(?:相关|工作|从业)*经验[^，,]*(?:[，,]|$)/, '')
      .replace(/^(?:其中|至少|具?有|具备)*[\d一二两三四五六七八九十\-~至到]+年(?:及?以[上内])?的?\s*|^\d+\+? years? of /i, ''))
    .filter(Boolean)
}
