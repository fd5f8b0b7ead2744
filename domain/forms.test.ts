/*
 * Validates three forms against one list of fields and compares just the messages, so a missing,
 * extra or misplaced error fails.
 */
import type { FormField } from './forms'
import { expect, it } from 'vitest'
import { formErrors } from './forms'

const fields: FormField[] = [
  { field: 'name', label: '姓名' },
  { field: 'tel', label: '手机号', as: 'tel' },
  { field: 'kind', label: '身份', as: 'choice', options: ['学生', '家长'] },
  { field: 'child', label: '孩子姓名', when: ({ kind }) => kind === '家长' },
  { field: 'office', label: '单位电话', as: 'phone', optional: true },
  { field: 'note', label: '备注', optional: true, fault: text => text.length > 3 && '备注太长' },
]

// The empty form gets no error for `child`, which is shown only for "家长", nor for optional fields.
// An optional field that is filled in is still checked: "139" has fewer than 7 digits.
it.each([
  [{}, ['请输入姓名', '请输入手机号', '请选择身份']],
  [{ name: '小红', tel: '138', kind: '家长', office: '139', note: '1234' }, ['请输入正确的手机号', '请输入孩子姓名', '请输入正确的电话号码', '备注太长']],
  [{ name: '小红', tel: '13800000000', kind: '学生', office: '0571-8701 001', note: '' }, []],
])('errors are listed in the order of the fields: %o', (form, faults) => {
  expect(formErrors(fields, form).map(({ fault }) => fault)).toEqual(faults)
})
