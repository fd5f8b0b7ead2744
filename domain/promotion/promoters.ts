import type { FormField } from '../forms'
import type { KolApply } from '../records'

/** Values of an application's `applyState`. */
export const promoterStates = { draft: 0, submitted: 1, refused: 2, approved: 3 } as const

/** Personal details in the application form of promoters. */
export const promoterFields: FormField[] = [
  { field: 'name', label: '姓名' },
  { field: 'phone', label: '手机号', as: 'phone' },
  { field: 'wechat', label: '微信号' },
  { field: 'title', label: '介绍自己', as: 'long', hint: '你在做什么，身边是哪些人，选填', optional: true, maxLength: 200 },
]

/** Platforms on which promoters may have an account. */
export const platforms = [
  { name: '知乎', field: 'platformZhihu' },
  { name: '抖音', field: 'platformDouyin' },
  { name: '快手', field: 'platformKuaishou' },
  { name: '微信', field: 'platformWechat' },
  { name: 'B站', field: 'platformBilibili' },
  { name: '小红书', field: 'platformXhongshu' },
  { name: '其他平台', field: 'platformOther' },
] as const

type Platforms = Pick<KolApply, typeof platforms[number]['field'] | 'platformName'>
export const blankPlatforms: Platforms = {
  platformZhihu: '',
  platformDouyin: '',
  platformKuaishou: '',
  platformWechat: '',
  platformBilibili: '',
  platformXhongshu: '',
  platformName: '',
  platformOther: '',
}

const isChosen = (name: string) => (form: Record<string, any>) => form.platforms.includes(name)

/** The form asks for an account on each platform that was chosen. */
export const platformFields: FormField[] = [
  {
    field: 'platforms',
    label: '常用平台',
    as: 'choices',
    options: platforms.map(({ name }) => name),
    hint: '请选择',
    missing: '请至少选择一个平台',
  },
  ...platforms.flatMap(({ name, field }): FormField[] => name === '其他平台'
    ? [{ field: 'platformName', label: '平台名称', when: isChosen(name) }, { field, label: '平台账号', when: isChosen(name) }]
    : [{ field, label: `${name}账号`, when: isChosen(name) }]),
]

/** The names of the platforms on which an account was given. */
export const chosenPlatforms = (form: Partial<Platforms>) =>
  platforms.filter(({ field }) => form[field]).map(({ name }) => name)
