import { withLabels } from './labels'
import { mobile } from './personFields'

/** Some PDFs hold the radicals ⼯ and ⻓ where 工 and 长 were written. */
const radicals = '⺠⺟⻁⻄⻅⻆⻉⻋⻑⻓⻔⻘⻙⻚⻛⻜⻝⻢⻣⻤⻥⻦⻨⻩⻬⻮⻰⻳⼾'
const characters = '民母虎西见角贝车长长门青韦页风飞食马骨鬼鱼鸟麦黄齐齿龙龟户'

/** Letters as people type them: no radicals, nothing as wide as a Chinese letter, one kind of dash and of bar. */
export const usual = (text: string) => text
  .replace(/[\u2E80-\u2FDF]/g, one => characters[radicals.indexOf(one)] ?? one.normalize('NFKC'))
  .replace(/[丨‖│┃¦∣▏▕]/g, '|')
  .replace(/[\u2010-\u2012\uFE63\uFF0D]/g, '-')
  .replace(/―/g, '—')
  .replaceAll('\uE863', '䶮')
  .replace(/[\uFF0B\uFF10-\uFF19\uFF21-\uFF3A\uFF0E\uFF0F]/gi, wide => String.fromCharCode(wide.charCodeAt(0) - 0xFEE0))

const withoutBlanks = (text: string) => text.replace(/\s/g, '')

/** "个 人 简 历" and "刘 亚 男" are spread only to fill their place. Behind "张 伟   男" stands his sex, further away. */
const spreadTitle = /^\s*[\u4E00-\u9FFF](\s+)(?:[\u4E00-\u9FFF]\s+){0,4}(?![男女](?<=\1\s.))[\u4E00-\u9FFF](?=\s*(?:[:：（(]|1\d{10}|$))/

/** "姓名：李    华    性别：男" */
const spreadName = /(?<=姓名[:：\s]\s{0,9})\p{Script=Han}(?:\s+(?![男女])\p{Script=Han}(?!\p{Script=Han})){1,3}/u

/** "1 3 9 9 8 8 1 2 3 4 5" and "2 0 1 5 . 0 9" */
const spreadFigures = /(?<![\d.])\d(?: {1,2}[\d.年月/–—-]){3,}(?!\d)/g

/** "2000 年 8 月 16 日", "28 岁" and "5500 元", as word processors set them */
const spreadUnits = /(?<!\d)\d{4} ?年(?: ?\d{1,2} ?月(?: ?\d{1,2} ?日)?)?|\d [岁元]/g

/** "☑已婚 □未婚" and "是□ 否☑" */
export function ticked(text: string) {
  const all = text.split(/^[□☐☑√✓✔■]/.test(text) ? /(?=[□☐☑√✓✔■])/ : /(?<=[□☐☑√✓✔■])/)
  return /[□☐]/.test(text)
    ? all.filter(option => /[☑√✓✔■]/.test(option)).map(option => option.replace(/[☑√✓✔■\s]/g, '')).join('、')
    : text
}
/** What one may tick behind a label. */
const options = /(?<=[:：]\s?)(?:(?:[□☐☑√✓✔■] ?[^□☐☑√✓✔■\s:：]{1,12}\s?){2,}|(?:[^□☐☑√✓✔■\s:：]{1,12} ?[□☐☑√✓✔■]\s?){2,})/g

/** Nobody needs it before they employ somebody. Passports and permits of Hong Kong and Macau begin with a letter. */
const identity = /[，,]?\s?(?:身份[证證]|[护護]照|[\u4E00-\u9FFF]{0,9}通行[证證]|回[乡鄉][证證])(?:[（(][^（()）]*[）)])?(?:[号號][码碼]?)?[:：\s]*(?:\d{17}[\dX]|[A-Z]{1,2}\d{6,10})/gi

/** A 残疾人证 bears the number of the identity card, and two figures more. Some want to say that they have one. */
const disability = /(残疾人?证(?:[（(][^（()）]*[）)])?)[:：\s]*\d{17}[\dX](?:\d{2})?/gi

/** The number of a job: "2.2009-2012" */
const numberBefore = /^\s*[1-9]\.(?=\d{4} ?[-–—~至到]+(?: ?\d{4}|[至现]))/

/** A text as it was meant, before anything reads it. */
export const cleaned = (text: string) => withLabels(usual(text)
  .replace(identity, '')
  .replace(disability, '$1')
  .replace(numberBefore, '')
  // "zhao @ qq.com", but not "Engineer @ booking.com"
  .replace(/(?<=\b[a-z\d][\w.-]{0,40}) ?[@＠] ?(?=[a-z\d-]+\.[a-z])/g, '@')
  // "617.555.0182", as some write it in America
  .replace(/(?<![\d.])(\d{3})\.(\d{3})\.(\d{4})(?![\d.])/g, '$1-$2-$3')
  .replace(options, ticked)
  // Lines to write on: "姓名：__Li Hua__" and "姓名：___李华", but not in an account that is called momo_ or lin__xx
  .replace(/\b(_+)(?=[^\s_])(.{0,60}?[^\s_])\1\b/g, ' $2 ')
  .replace(/\w+/g, word => word.replace(/[a-z]/i.test(word) ? /_{3,}/g : /_{2,}|\b_|_\b/g, ' '))
  .replace(spreadFigures, withoutBlanks)
  // "女 138 1234 5678 上海", but neither "身高175 2018-2022" nor "考勤 150 2024 2025"
  .replace(new RegExp(`(?!\\d{3} (?:\\d{4}-|20[0-3]\\d 20[0-3]\\d))${mobile.source}`, 'g'), '$1$2$3')
  .replace(spreadUnits, withoutBlanks)
  .replace(spreadTitle, withoutBlanks))
  .replace(spreadName, withoutBlanks)
