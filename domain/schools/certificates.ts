/** The public data of a certificate: of a career adviser, or for a completed project. */
export interface ShownCertificate {
  certId: string
  userName: string
  /** The identity card number, of which only the last four characters are shown; '' if unknown. */
  idCard: string
  /** The adviser's employer, or the organiser of the project. */
  employer: string
  /**
   * The name of a completed project. Certificates for projects never expire: their dates are the project's first and
   * last day.
   */
  projectName?: string
  gmtStart: string
  gmtEnd: string
  ifValid: boolean
}
