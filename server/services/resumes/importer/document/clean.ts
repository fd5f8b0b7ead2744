import { mobilePattern } from '../words/contacts'
import { joinLabels } from '../words/labels'

/** Some PDFs have the radicals ⼯ and ⻓ in place of the characters 工 and 长. */
const radicals = '⺠⺟⻁⻄⻅⻆⻉⻋⻑⻓⻔⻘⻙⻚⻛⻜⻝⻢⻣⻤⻥⻦⻨⻩⻬⻮⻰⻳⼾'
const characters = '民母虎西见角贝车长长门青韦页风飞食马骨鬼鱼鸟麦黄齐齿龙龟户'

/** Normalizes characters: radicals, full-width letters, and the many kinds of dashes and bars. */
export const normalized = (text: string) => text
  .replace(/[\u2E80-\u2FDF]/g, one => characters[radicals.indexOf(one)] ?? one.normalize('NFKC'))
  .replace(/[丨‖│┃¦∣▏▕]/g, '|')
  .replace(/[\u2010-\u2012\uFE63\uFF0D]/g, '-')
  .replace(/―/g, '—')
  .replaceAll('\uE863', '䶮')
  .replace(/[\uFF0B\uFF10-\uFF19\uFF21-\uFF3A\uFF0E\uFF0F]/gi, wide => String.fromCharCode(wide.charCodeAt(0) - 0xFEE0))

const withoutSpaces = (text: string) => text.replace(/\s/g, '')

/**
 * Titles and names with spaces between their characters, which only fill the line: "个 人 简 历", "刘 亚 男". In "张 伟   男",
 * the gender follows.
 */
const spreadTitle = /^\s*[\u4E00-\u9FFF](\s+)(?:[\u4E00-\u9FFF]\s+){0,4}(?![男女](?<=\1\s.))[\u4E00-\u9FFF](?=\s*(?:[:：（(]|1\d{10}|$))/

/** A name after its label, with spaces between its characters: "姓名：李    华    性别：男". */
const spreadName = /(?<=姓名[:：\s]\s{0,9})\p{Script=Han}(?:\s+(?![男女])\p{Script=Han}(?!\p{Script=Han})){1,3}/u

/** Numbers and dates with spaces between their digits: "1 3 9 9 8 8 1 2 3 4 5", "2 0 1 5 . 0 9". */
const spreadNumbers = /(?<![\d.])\d(?: {1,2}[\d.年月/–—-]){3,}(?!\d)/g

/** Numbers with a space before their unit, as word processors set them: "2000 年 8 月 16 日", "28 岁", "5500 元". */
const spreadUnits = /(?<!\d)\d{4} ?年(?: ?\d{1,2} ?月(?: ?\d{1,2} ?日)?)?|\d [岁元]/g

/** The options that are ticked: "☑已婚 □未婚", "是□ 否☑". */
export function tickedOptions(text: string) {
  const all = text.split(/^[□☐☑√✓✔■]/.test(text) ? /(?=[□☐☑√✓✔■])/ : /(?<=[□☐☑√✓✔■])/)
  return /[□☐]/.test(text)
    ? all.filter(option => /[☑√✓✔■]/.test(option)).map(option => option.replace(/[☑√✓✔■\s]/g, '')).join('、')
    : text
}
/** Options to tick after a label: "婚姻状况：☑已婚 □未婚". */
const checkboxes = /(?<=[:：]\s?)(?:(?:[□☐☑√✓✔■] ?[^□☐☑√✓✔■\s:：]{1,12}\s?){2,}|(?:[^□☐☑√✓✔■\s:：]{1,12} ?[□☐☑√✓✔■]\s?){2,})/g

/**
 * Identity numbers, which don't belong in a resume. Passports and permits of Hong Kong and Macau begin with a letter.
 */
const identityNumber = /[，,]?\s?(?:身份[证證]|[护護]照|[\u4E00-\u9FFF]{0,9}通行[证證]|回[乡鄉][证證])(?:[（(][^（()）]*[）)])?(?:[号號][码碼]?)?[:：\s]*(?:\d{17}[\dX]|[A-Z]{1,2}\d{6,10})/gi

/**
 * The number of a 残疾人证 contains the identity number. Only the number is removed, as some people want to mention the
 * card.
 */
const disabilityCardNumber = /(残疾人?证(?:[（(][^（()）]*[）)])?)[:：\s]*\d{17}[\dX](?:\d{2})?/gi

/** The number of a list item before its date: "2." in "2.2009-2012". */
const numberBefore = /^\s*[1-9]\.(?=\d{4} ?[-–—~至到]+(?: ?\d{4}|[至现]))/

/** Cleans a text before it is read: removes identity numbers, and spaces and lines that only fill a form. */
export const cleaned = (text: string) => joinLabels(normalized(text)
  .replace(identityNumber, '')
  .replace(disabilityCardNumber, '$1')
  .replace(numberBefore, '')
  // Spaces in an email address: "zhao @ qq.com", but not "Engineer @ booking.com".
  .replace(/(?<=\b[a-z\d][\w.-]{0,40}) ?[@＠] ?(?=[a-z\d-]+\.[a-z])/g, '@')
  // American phone numbers: "617.555.0182".
  .replace(/(?<![\d.])(\d{3})\.(\d{3})\.(\d{4})(?![\d.])/g, '$1-$2-$3')
  .replace(checkboxes, tickedOptions)
  // Lines to write on: "姓名：__Li Hua__", "姓名：___李华". Accounts such as momo_ and lin__xx keep their underscores.
  .replace(/\b(_+)(?=[^\s_])(.{0,60}?[^\s_])\1\b/g, ' $2 ')
  .replace(/\w+/g, word => word.replace(/[a-z]/i.test(word) ? /_{3,}/g : /_{2,}|\b_|_\b/g, ' '))
  .replace(spreadNumbers, withoutSpaces)
  // Spaces in a phone number: "女 138 1234 5678 上海", but not "身高175 2018-2022" or "考勤 150 2024 2025".
  .replace(new RegExp(`(?!\\d{3} (?:\\d{4}-|20[0-3]\\d 20[0-3]\\d))${mobilePattern.source}`, 'g'), '$1$2$3')
  .replace(spreadUnits, withoutSpaces)
  .replace(spreadTitle, withoutSpaces))
  .replace(spreadName, withoutSpaces)
