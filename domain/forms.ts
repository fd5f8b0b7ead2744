import { isEmail, isMobile } from './validators'

/**
 * One field of a form that is written down as a table: the page shows it, and the server refuses what is missing by
 * it.
 */
export interface FormField {
  field: string
  label: string
  /**
   * Typed, unless said otherwise. A `tel` is a mobile phone, a `phone` any. A `page` is opened and answers the value.
   */
  as?: 'tel' | 'phone' | 'email' | 'number' | 'long' | 'choice' | 'choices' | 'date' | 'year' | 'month' | 'own' | { page: string }
  /** What can be chosen; it may depend on what was chosen before. */
  options?: readonly string[] | ((form: Record<string, any>) => readonly string[])
  hint?: string
  /** What is said where it is empty: the hint, unless said otherwise. */
  missing?: string
  optional?: boolean
  /** Where the wheels of a date or a month stand before one is chosen. */
  near?: string
  /** How many letters it takes. */
  most?: number
  /** Why a value can't stand. */
  fault?: (value: any, form: Record<string, any>) => string | undefined | false
  /** Asked only then. */
  when?: (form: Record<string, any>) => boolean
}

const picked = ['choice', 'choices', 'date', 'year', 'month']

export const hintOf = ({ as, hint, label }: FormField) => hint ?? `${typeof as === 'object' || picked.includes(as!) ? '请选择' : '请输入'}${label}`

export const asked = (fields: readonly FormField[], form: Record<string, any>) =>
  fields.filter(({ when }) => !when || when(form))

/** What is wrong with a form, field by field, in its order. */
export function faultsIn(fields: readonly FormField[], form: Record<string, any>) {
  return asked(fields, form).flatMap((one) => {
    const value = form[one.field]
    const isEmpty = value === undefined || value === null || value === '' || (Array.isArray(value) && !value.length)
    const fault = isEmpty
      ? !one.optional && (one.missing ?? hintOf(one))
      : one.fault?.(value, form)
        || (one.as === 'tel' && !isMobile(value) && '请输入正确的手机号')
        || (one.as === 'phone' && !/(?:\d\D*){7}/.test(value) && '请输入正确的电话号码')
        || (one.as === 'email' && !isEmail(value) && '请输入正确的邮箱')
    return fault ? [{ field: one.field, fault }] : []
  })
}

export const firstFault = (fields: readonly FormField[], form: Record<string, any>) => faultsIn(fields, form)[0]?.fault ?? ''

/** The same for the main button below a form, which leads there: `<MainButton v-bind="lacking(fields, form)">`. */
export function lacking(fields: readonly FormField[], form: Record<string, any>) {
  const first = faultsIn(fields, form)[0]
  return { missing: first?.fault, field: fields.find(({ field }) => field === first?.field)?.label }
}
