/** A Chinese mobile number, unless the code of another country is before it. */
export const mobilePattern = /(?<![\d+])(?<!\+\d{1,3}[\s-])(?:(?:\+?[(（]\+?86[)）]|\+?86)[\s-]?)?(1[3-9]\d)[\s-]?(\d{4})[\s-]?(\d{4})(?!\d)/
/** Any other phone number: "+1 (617) 555-0182", "010-12345678". */
const otherPhone = /(?<![\d.])\(?\+?\d[\d\s()-]{7,16}\d(?!\d)/
export const email = /(?<![\w.+-])[\w.+-]+@[\w-]+(?:\.[\w-]+)+/

/** The mobile number and the email address in a text, and the letters and digits of the rest. */
export const contactsIn = (text: string) => ({
  phone: mobilePattern.exec(text)?.slice(1, 4).join(''),
  email: email.exec(text)?.[0],
  rest: text.replace(mobilePattern, '').replace(email, '').replace(/[^\p{L}\p{N}]/gu, ''),
})
export const hasMobile = (text: unknown) => mobilePattern.test(String(text))
/** The phone number in a text: "13812345678" for "+86 138-1234-5678", and other numbers as they are written. */
export const phoneIn = (text: string) => mobilePattern.exec(text)?.slice(1, 4).join('') ?? otherPhone.exec(text)?.[0] ?? ''

/** Phone numbers as they are usually written. */
const phones = [
  // 138 1234 5678
  '1[3-9]\\d[\\s-]?\\d{4}[\\s-]?\\d{4}',
  // 010-12345678
  '\\d{3,4}-\\d{7,8}',
  // (617) 555-0182
  '\\(?\\d{3}\\)?[\\s.-]\\d{3}[\\s.-]\\d{4}',
  // +44 77…
  '\\+\\d{1,3}[\\s-]?\\d{2}',
  // 01632 960123
  '0\\d{4} \\d{6}',
]
/** Whether a text has a phone number or an email address. */
export const hasContact = (text: string) => new RegExp(`@|${phones.map(phone => `(?<!\\d)${phone}`).join('|')}`).test(text)
