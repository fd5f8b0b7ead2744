/** A certificate as anyone can look it up: of a career adviser, or for a completed project. */
export interface ShownCertificate {
  certId: string
  userName: string
  /** Masked, except for the last four characters; '' if unknown. */
  idCard: string
  /** The adviser's employer, or the organiser of the project. */
  employer: string
  /** Only for projects. Their certificates never expire: the dates are the first and last day of the project. */
  projectName?: string
  gmtStart: string
  gmtEnd: string
  ifValid: boolean
}
