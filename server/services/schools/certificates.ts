import type { Stored } from '@domain/records'
import type { ShownCertificate } from '@domain/schools/certificates'
import type { Provides } from '..'
import type { Records, Store } from '../../store'
import type { Attempts } from '../people/attempts'
import { formatDate } from '@domain/dates'

type Certificate = Stored & Omit<ShownCertificate, 'ifValid'>

declare module '../../store' {
  interface Kinds {
    certificate: Certificate
  }
}
declare module '..' {
  interface Services { certificates: Certificates }
}

export const provides: Provides = { certificates: ({ store, attempts }) => new Certificates(store, attempts) }

/** Certificates of careers advisers, for whoever wants to know whether one is real. */
export class Certificates {
  private records: Records<Certificate>

  constructor(private store: Store, private attempts: Attempts) {
    this.records = store.records('certificate')
  }

  find(certId: string): ShownCertificate | null {
    const found = certId ? this.records.first({ certId }) : undefined
    if (!found)
      return null
    const { userName, idCard, employer, gmtStart, gmtEnd } = found
    return { certId, userName, idCard: `${'*'.repeat(14)}${idCard.slice(-4)}`, employer, gmtStart, gmtEnd, ifValid: gmtEnd >= formatDate(this.store.now()) }
  }

  /** By both numbers. Nobody finds out the holder's by trying. */
  search(certId: string, idCard: string, caller: string) {
    const takeBack = this.attempts.begin({ caller, at: `certificate ${certId}`, isStranger: true }, wait => `查询次数过多，请${wait}后再试`)
    if (!this.records.count({ certId, idCard: idCard.toUpperCase() }))
      return null
    takeBack()
    return this.find(certId)
  }
}
