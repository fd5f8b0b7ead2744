/** A certificate of a careers adviser, as whoever doubts it may see it. */
export interface ShownCertificate {
  certId: string
  userName: string
  /** Only its end: the number itself is nobody else's business. */
  idCard: string
  employer: string
  gmtStart: string
  gmtEnd: string
  ifValid: boolean
}
