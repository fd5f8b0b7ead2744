export function isMobile(text: string) {
  return /^1\d{10}$/.test(text)
}

/** A Chinese phone number without country code, spaces and hyphens: "+86 139-0013-8123". */
export const normalizePhoneNumber = (phone: string) => phone.replace(/^\+?86|[\s-]/g, '')

/** Normalizes a mobile number or a mail address for sending messages. Anything else stays as it was typed. */
export function normalizeContact(typed: string) {
  const text = typed.normalize('NFKC')
  const number = normalizePhoneNumber(text)
  return isMobile(number) ? number : isEmail(text) ? text : typed
}

/**
 * The error message for a mobile number that should receive verification codes, or ''. The field keeps the + of a
 * foreign number.
 */
export const mobileNumberError = (tel: string) =>
  isMobile(tel) ? '' : tel.startsWith('+') ? '目前只支持国内手机号' : tel ? '请输入正确手机号' : '请输入手机号'

/** The error message for a contact number, which may be a foreign one. */
export const phoneNumberError = (phone: string) =>
  !isMobile(phone) && !/^\+\d[\d -]{6,}$/.test(phone) && '请输入正确的手机号，国外的号码以+和国家代码开头'

/** Whether a password has 6 to 20 characters of at least two of these kinds: digits, letters, and ! # $ % ^ & *. */
export function isValidPassword(text: string) {
  return /^[\w!#$%^&*]{6,20}$/.test(text) && !text.includes('_')
    && !/^(?:\d+|[a-z]+|[!#$%^&*]+)$/i.test(text)
}

export const passwordRule = '密码格式不正确，6-20位数字字母组合'

/** Whether a text is an email address. Accepts all usual ones, also with hyphens, plus signs and long domains. */
export function isEmail(text: string) {
  return text.length <= 254 && /^(?!\.)[\w.!#$%&'*+/=?^`{|}~-]{1,64}@(?:[a-z\d](?:[a-z\d-]*[a-z\d])?\.)+[a-z]{2,}$/i.test(text)
}

// The app itself doesn't use `keepDecimal` and `keepTwoDecimal`; they are kept for other programs.

/** Rounds a value to a whole number, and a half up. Returns 0 if the value isn't a number. */
export function keepDecimal(value: unknown) {
  return Math.round(Number.parseFloat(String(value))) || 0
}

export function keepTwoDecimal(value: unknown) {
  return Math.round(Number.parseFloat(String(value)) * 100) / 100 || 0
}
