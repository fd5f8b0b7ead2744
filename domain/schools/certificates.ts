/** A certificate as whoever doubts it may see it: of a careers adviser, or of somebody who has finished a project. */
export interface ShownCertificate {
  certId: string
  userName: string
  /** Only its end: the number itself is nobody else's business. '' where none is known. */
  idCard: string
  /** Whom an adviser works for, or who has held the project. */
  employer: string
  /** What was finished: it holds for good, and these are its first and its last day. */
  projectName?: string
  gmtStart: string
  gmtEnd: string
  ifValid: boolean
}
