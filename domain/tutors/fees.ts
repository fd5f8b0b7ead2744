import type { ChosenService, Flag, ListedTutor, ServiceOffer, TutorGrade, TutorOrder } from '../records'

/** What tutors cost and earn, all in yuan: pages show it, and the server charges it. */

type Priced = Pick<ServiceOffer, 'tutorId' | 'priceRule' | 'serviceType' | 'tutorServicePrice' | `tutorServicePriceStep${1 | 2 | 3 | 4}`>

/** The dearest service of a first order costs no more than this. */
export const firstOrderFee = 52
/** A standard service done faster costs so much more, whatever it is, and so does an order for a tutor abroad. */
export const standardSurcharge = 200
/** The house pays a tenth until a tutor has had so many orders. */
export const subsidisedOrders = 3

/** Before anything is known about the buyer it is what students pay. */
export function basePrice(offer: Priced, workYear = 1) {
  if (!offer.priceRule)
    return offer.tutorServicePrice
  return (workYear >= 1 && workYear <= 4 && offer[`tutorServicePriceStep${workYear as 1 | 2 | 3 | 4}`]) || offer.tutorServicePriceStep1
}

/** The tutor's part of a fee: all of it where they are among those who have brought the buyer. */
export function shareRate({ grade, userId }: { grade: TutorGrade, userId?: number }, bringers: number[]) {
  if (userId && bringers.includes(userId))
    return 1
  return { 1: 0.75, 2: 0.7, 3: 0.65, 4: 0.6 }[grade] ?? 0.7
}

/** What a revision costs more when it is wanted sooner. */
export function expeditedFee(offer: Priced, workYear?: number) {
  const base = basePrice(offer, workYear)
  return offer.tutorId ? Number((Math.round(base * 1.4) - base).toFixed(2)) : standardSurcharge
}

/** Several services of one tutor, each with its price in this order and what the tutor gets of it. */
export function priced<S extends { offer: Priced, ifExpedited?: Flag }>(
  chosen: S[],
  {
    workYear,
    rate = 0.7,
    isFirstOrder = false,
    ifForeignTutor = 0,
  }: {
    workYear?: number
    rate?: number
    isFirstOrder?: boolean
    ifForeignTutor?: Flag
  } = {},
) {
  const bases = chosen.map(({ offer }) => basePrice(offer, workYear))
  const dearest = isFirstOrder ? bases.indexOf(Math.max(...bases)) : -1
  const services = chosen.map((service, i) => {
    const base = bases[i]
    const faster = service.offer.serviceType === 0 && !!service.ifExpedited
    return {
      ...service,
      ifExpedited: faster ? 1 : 0 as Flag,
      servicePrice:
        (i === dearest ? Math.min(base, firstOrderFee) : base) + (faster ? expeditedFee(service.offer, workYear) : 0),
      tutorDeserveFee: Math.round(base * rate) + (faster ? Math.round(base * 0.15) : 0),
    }
  })
  const sum = (amounts: number[]) => amounts.reduce((all, amount) => all + amount, 0)
  return {
    services,
    orderFee: sum(services.map(({ servicePrice }) => servicePrice)) + ifForeignTutor * standardSurcharge,
    /** What a first order saves. */
    firstOrderDiscount: dearest < 0 ? 0 : Math.max(bases[dearest] - firstOrderFee, 0),
  }
}

/** What of an order's fee is for one of its services: a tutor abroad costs more for all of them. */
export const partOf = (fee: number, { services }: Pick<TutorOrder, 'services'>, { servicePrice }: Pick<ChosenService, 'servicePrice'>) =>
  fee * servicePrice / services.reduce((sum, { servicePrice }) => sum + servicePrice, 0) || 0

/** What the house pays of a fee. */
export const subsidy = (fee: number) => Math.round(fee * 10) / 100

/** What a tutor takes off for whoever is new to them, or has taken off. */
type Reduction = Pick<ListedTutor, 'ifFirstOrderDiscount' | 'ifDiscount'>

const reduced = (fee: number, { ifFirstOrderDiscount, ifDiscount }: Reduction) =>
  ifFirstOrderDiscount ? Math.min(fee, firstOrderFee) : ifDiscount ? fee - subsidy(fee) : fee

/** What a service costs somebody new who buys nothing else, before coupons: lists and pages show it. */
export const newcomersPrice = (offer: Priced, tutor: Reduction) =>
  offer.serviceType === 2 ? basePrice(offer) : reduced(basePrice(offer), tutor)

/** The same of a tutor's cheapest service. */
export const lowestPrice = (tutor: Reduction & Pick<ListedTutor, 'minServicePrice'>) =>
  Math.floor(reduced(tutor.minServicePrice, tutor))
