import { isEmail, isMobile } from './validators'

/**
 * The description of a form field. Pages display the field from it, and both pages and server use it for validation.
 */
export interface FormField {
  field: string
  label: string
  /**
   * The kind of input; the default is a text. `tel` is a mobile number, `phone` any phone number. With `page`, the user
   * chooses the value on a separate page.
   */
  as?: 'tel' | 'phone' | 'email' | 'number' | 'long' | 'choice' | 'choices' | 'date' | 'year' | 'month' | 'own' | { page: string }
  /** The choices, which may depend on other fields. */
  options?: readonly string[] | ((form: Record<string, any>) => readonly string[])
  hint?: string
  /** The error message for an empty field. The default is the text of `hint`. */
  missing?: string
  optional?: boolean
  /** Where the picker of a date or a month starts if nothing is chosen yet. */
  pickerStart?: string
  /** The maximum number of characters. */
  maxLength?: number
  /** Returns the error message for an invalid value. */
  fault?: (value: any, form: Record<string, any>) => string | undefined | false
  /** Returns whether the form shows this field. Without `when`, the field is always shown. */
  when?: (form: Record<string, any>) => boolean
}

const pickedKinds = ['choice', 'choices', 'date', 'year', 'month']

export const hintOf = ({ as, hint, label }: FormField) => hint ?? `${typeof as === 'object' || pickedKinds.includes(as!) ? '请选择' : '请输入'}${label}`

export const visibleFields = (fields: readonly FormField[], form: Record<string, any>) =>
  fields.filter(({ when }) => !when || when(form))

/** All errors of a form, in the order of its fields. */
export function formErrors(fields: readonly FormField[], form: Record<string, any>) {
  return visibleFields(fields, form).flatMap((field) => {
    const value = form[field.field]
    const isEmpty = value === undefined || value === null || value === '' || (Array.isArray(value) && !value.length)
    const fault = isEmpty
      ? !field.optional && (field.missing ?? hintOf(field))
      : field.fault?.(value, form)
        || (field.as === 'tel' && !isMobile(value) && '请输入正确的手机号')
        || (field.as === 'phone' && !/(?:\d\D*){7}/.test(value) && '请输入正确的电话号码')
        || (field.as === 'email' && !isEmail(value) && '请输入正确的邮箱')
    return fault ? [{ field: field.field, fault }] : []
  })
}

export const firstError = (fields: readonly FormField[], form: Record<string, any>) => formErrors(fields, form)[0]?.fault ?? ''

/** Props for the main button of a form, which then shows the first error and leads to its field. */
export function mainButtonProps(fields: readonly FormField[], form: Record<string, any>) {
  const first = formErrors(fields, form)[0]
  return { missing: first?.fault, field: fields.find(({ field }) => field === first?.field)?.label }
}
