import type { FormField } from '../forms'
import type { Draft, ServiceOffer } from '../records'
import { serviceTypes, standardIds } from './serviceIds'
import { serviceCategories, serviceKinds } from './services'

const idOf = (table: Record<number, string>, name: string) =>
  Number(Object.keys(table).find(id => table[Number(id)] === name) ?? 0)

/** The `serviceType` for each unit of `extent`. */
const typesByUnit = {
  轮: serviceTypes.revision,
  分钟: serviceTypes.meeting,
  周: serviceTypes.meeting,
  次追问: serviceTypes.question,
} as const
/** The unit of an amount of service: 分钟 for 30分钟. */
const unitOf = (extent: string) => extent.replace(/^[\d一两三四五六七八九十]+/, '') as keyof typeof typesByUnit
/** The unit in which services of a category are sold. */
const unitFor = (category: string) => ({ '简历修改': '轮', '求职信': '轮', '图文咨询': '次追问', '1V1方案': '周' } as Record<string, string>)[category] ?? '分钟'

/**
 * The `serviceFixedId` of a service, or 0 for a custom one. Letters and plans always get a standard id, since they are
 * handled in a special way. Other services need a standard name that fits their category.
 */
export function standardIdOf(category: string, serviceName: string) {
  if (category === '求职信')
    return /英|letter/i.test(serviceName) ? standardIds.englishLetter : standardIds.chineseLetter
  if (category === '1V1方案')
    return standardIds.coaching
  return serviceName.includes(category) ? idOf(serviceKinds, serviceName) : 0
}

/** A service as its tutor enters it. */
export interface OfferInput {
  category: string
  serviceName: string
  /** One price for everybody, or four by the buyer's work experience. */
  prices: number[]
  extent: string
  ifExpedited?: boolean
  /** The tutor's English certificate: 六级, 雅思 or 托福. */
  engCert?: string
  /** The name of any other certificate. */
  certNameShow?: string
  serviceDescribe: string
  preparation: string
}

export function offerFrom({
  category,
  serviceName,
  prices,
  extent,
  ifExpedited,
  engCert = '',
  certNameShow = '',
  ...texts
}: OfferInput): Omit<Draft<ServiceOffer>, 'tutorId'> {
  const serviceFixedId = standardIdOf(category, serviceName)
  const serviceType = typesByUnit[unitOf(extent)] ?? serviceTypes.meeting
  const [first, second = 0, third = 0, fourth = 0] = prices
  return {
    ...texts,
    categoryId: idOf(serviceCategories, category),
    serviceFixedId,
    serviceName,
    serviceType,
    serviceFrom: serviceKinds[serviceFixedId] === serviceName ? 0 : 1,
    priceRule: prices.length > 1 ? 1 : 0,
    tutorServicePrice: first,
    tutorServicePriceStep1: first,
    tutorServicePriceStep2: second,
    tutorServicePriceStep3: third,
    tutorServicePriceStep4: fourth,
    extent,
    consultNum: serviceType === serviceTypes.question ? Number.parseInt(extent) : 0,
    ifExpedited: ifExpedited && serviceType === serviceTypes.revision ? 1 : 0,
    ifShowCert: engCert || certNameShow ? 1 : 0,
    certNameShow,
    engCert,
  }
}

const extents = ['一轮', '两轮', '30分钟', '45分钟', '60分钟', '90分钟', '3次追问', '5次追问', '10次追问', '2周', '4周', '8周']
const priceFault = (value: string) => !(Number(value) >= 1 && Number(value) <= 9999) && '价格在1到9999元之间'
const byYears = '按学员工作年限定价'
const isByYears = ({ priceRule }: Record<string, any>) => priceRule === byYears

/** The form for a tutor's service. */
export const offerFields = [
  { field: 'category', label: '类型', as: 'choice', options: Object.values(serviceCategories) },
  { field: 'serviceName', label: '名称', hint: '如：群面实战', missing: '请输入服务名称', maxLength: 15 },
  {
    field: 'extent',
    label: '内容',
    as: 'choice',
    options: ({ category }) => category ? extents.filter(extent => unitOf(extent) === unitFor(category)) : extents,
    fault: (extent, { category }) => unitOf(extent) !== unitFor(category) && `${category}请按“${unitFor(category)}”选择内容`,
  },
  { field: 'priceRule', label: '定价', as: 'choice', options: ['一口价', byYears] },
  { field: 'price1', label: '价格（元）', as: 'number', maxLength: 4, missing: '请输入价格', fault: priceFault },
  ...['1~3年', '3~8年', '8年以上'].map((years, index): FormField =>
    ({ field: `price${index + 2}`, label: years, as: 'number', maxLength: 4, hint: `工作${years}的价格`, fault: priceFault, when: isByYears })),
  { field: 'expedited', label: '加急', as: 'choice', options: ['可以加急，多收四成', '不接加急'], when: ({ category }) => unitFor(category) === '轮' },
  { field: 'serviceDescribe', label: '学员得到什么', as: 'long', maxLength: 200, missing: '请写下学员得到什么' },
  { field: 'preparation', label: '请学员准备', as: 'long', maxLength: 200, optional: true, hint: '选填，如：目标岗位的链接' },
] as const satisfies readonly FormField[]

export type OfferForm = Record<
  | 'category'
  | 'serviceName'
  | 'extent'
  | 'priceRule'
  | 'price1'
  | 'price2'
  | 'price3'
  | 'price4'
  | 'expedited'
  | 'serviceDescribe'
  | 'preparation',
  string
>

export const blankOffer: OfferForm = {
  category: '',
  serviceName: '',
  extent: '',
  priceRule: '一口价',
  price1: '',
  price2: '',
  price3: '',
  price4: '',
  expedited: '不接加急',
  serviceDescribe: '',
  preparation: '',
}

export const offerInput = (
  { priceRule, price1, price2, price3, price4, expedited, ...form }: OfferForm,
): OfferInput => ({
  ...form,
  prices: (priceRule === byYears ? [price1, price2, price3, price4] : [price1]).map(Number),
  ifExpedited: expedited.startsWith('可以'),
})

/** Converts a stored offer to the values of the form. */
export const offerForm = (offer: ServiceOffer): OfferForm => ({
  category: serviceCategories[offer.categoryId],
  serviceName: offer.serviceName,
  extent: offer.extent,
  priceRule: offer.priceRule ? byYears : '一口价',
  price1: String(offer.tutorServicePrice),
  price2: String(offer.tutorServicePriceStep2 || ''),
  price3: String(offer.tutorServicePriceStep3 || ''),
  price4: String(offer.tutorServicePriceStep4 || ''),
  expedited: offer.ifExpedited ? '可以加急，多收四成' : '不接加急',
  serviceDescribe: offer.serviceDescribe,
  preparation: offer.preparation,
})
