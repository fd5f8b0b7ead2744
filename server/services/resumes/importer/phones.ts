/** Behind the code of another country, the same figures are a number there. */
export const mobile = /(?<![\d+])(?<!\+\d{1,3}[\s-])(?:[+(（]{0,2}86[)）]?[\s-]?)?(1[3-9]\d)[\s-]?(\d{4})[\s-]?(\d{4})(?!\d)/

const others = [
  // "+852 9123 4567" and "+1 (617) 555-0182"
  '\\+\\d{1,3}[ -]?(?:\\(\\d+\\) ?|\\d{1,3}[ -])?\\d{3,}(?:[ -]\\d{3,}){0,2}',
  // "(+852) 9123-4567"
  '\\(\\+?\\d{2,4}\\) ?\\d{3,4}[ -]?\\d{4,7}',
  // "617 555 0182", "1-617-555-0182", "0755-12345678" and "07700 900123"
  '(?<![\\d.-])(?:1[ .-])?\\(?\\d{3}\\)?[ .-]\\d{3}[ .-]\\d{4}',
  '(?<!\\d)(?:\\d{3,4}-\\d{7,8}|0\\d{4} \\d{6})',
].join('|')

/** Whether a text tells how to reach somebody. */
export const tellsContact = (text: string) => text.search(new RegExp(`@|${mobile.source}|${others}`)) >= 0

/** Numbers as people write them, but no date or mail address behind one */
const phone = new RegExp(`${mobile.source}|(?:${others})(?![\\w-]|[.@]\\w)`, 'g')

/** A text whose numbers hold no blanks, where facts are parted. */
export const withPhones = (text: string) => text.replace(phone, number =>
  mobile.exec(number)?.slice(1, 4).join('') ?? number.replaceAll(' ', '\u00A0').replaceAll('.', '-'))
