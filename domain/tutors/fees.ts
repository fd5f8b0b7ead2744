import type { ChosenService, Flag, ListedTutor, ServiceOffer, TutorGrade, TutorOrder } from '../records'
import { isQuestion, isRevision } from './items'

/** Prices and tutors' earnings, all in yuan. Pages show them, and the server charges them. */

type OfferPrices = Pick<ServiceOffer, 'tutorId' | 'priceRule' | 'serviceType' | 'tutorServicePrice' | `tutorServicePriceStep${1 | 2 | 3 | 4}`>

/** The discount for a first order reduces the price of its most expensive service to this amount. */
export const firstOrderFee = 52
/** The surcharge for express delivery of a standard service, and for each order with a tutor abroad. */
export const standardSurcharge = 200
/** How many orders of a new tutor are subsidised. */
export const subsidisedOrders = 3

/** The price of a service without surcharges. If `workYear` is missing, this is the price for students. */
export function basePrice(offer: OfferPrices, workYear = 1) {
  if (!offer.priceRule)
    return offer.tutorServicePrice
  return (workYear >= 1 && workYear <= 4 && offer[`tutorServicePriceStep${workYear as 1 | 2 | 3 | 4}`]) || offer.tutorServicePriceStep1
}

/**
 * The tutor's share of a fee, from 0 to 1. It depends on the tutor's grade, and is 1 if the tutor invited the buyer to
 * the app.
 */
export function shareRate({ grade, userId }: { grade: TutorGrade, userId?: number }, referrers: number[]) {
  if (userId && referrers.includes(userId))
    return 1
  return { 1: 0.75, 2: 0.7, 3: 0.65, 4: 0.6 }[grade] ?? 0.7
}

/** The surcharge for express delivery. */
export function expeditedFee(offer: OfferPrices, workYear?: number) {
  const base = basePrice(offer, workYear)
  return offer.tutorId ? Number((Math.round(base * 1.4) - base).toFixed(2)) : standardSurcharge
}

/** The services of an order with prices and the tutor's earnings, and their sum. */
export function priceServices<S extends { offer: OfferPrices, ifExpedited?: Flag }>(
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
  const mostExpensive = isFirstOrder ? bases.indexOf(Math.max(...bases)) : -1
  const services = chosen.map((service, i) => {
    const base = bases[i]
    const isExpress = isRevision(service.offer) && !!service.ifExpedited
    return {
      ...service,
      ifExpedited: isExpress ? 1 : 0 as Flag,
      servicePrice:
        (i === mostExpensive ? Math.min(base, firstOrderFee) : base)
        + (isExpress ? expeditedFee(service.offer, workYear) : 0),
      tutorDeserveFee: Math.round(base * rate) + (isExpress ? Math.round(base * 0.15) : 0),
    }
  })
  const sum = (amounts: number[]) => amounts.reduce((total, amount) => total + amount, 0)
  return {
    services,
    orderFee: sum(services.map(({ servicePrice }) => servicePrice)) + ifForeignTutor * standardSurcharge,
    /** How much the buyer saves on a first order. */
    firstOrderDiscount: mostExpensive < 0 ? 0 : Math.max(bases[mostExpensive] - firstOrderFee, 0),
  }
}

/** The part of an order's fee that belongs to one service, including its part of order-wide surcharges. */
export const feeShare = (fee: number, { services }: Pick<TutorOrder, 'services'>, { servicePrice }: Pick<ChosenService, 'servicePrice'>) =>
  fee * servicePrice / services.reduce((sum, { servicePrice }) => sum + servicePrice, 0) || 0

/** The part of a new tutor's fee that the platform pays. */
export const subsidy = (fee: number) => Math.round(fee * 10) / 100

/** The discounts that a tutor's prices can have. */
type Reduction = Pick<ListedTutor, 'ifFirstOrderDiscount' | 'ifDiscount'>

const discounted = (fee: number, { ifFirstOrderDiscount, ifDiscount }: Reduction) =>
  ifFirstOrderDiscount ? Math.min(fee, firstOrderFee) : ifDiscount ? fee - subsidy(fee) : fee

/** The price of a single service for a new customer, before coupons, as lists and pages show it. */
export const newCustomerPrice = (offer: OfferPrices, tutor: Reduction) =>
  isQuestion(offer) ? basePrice(offer) : discounted(basePrice(offer), tutor)

/** The price of a tutor's cheapest service for a new customer. */
export const lowestPrice = (tutor: Reduction & Pick<ListedTutor, 'minServicePrice'>) =>
  Math.floor(discounted(tutor.minServicePrice, tutor))
