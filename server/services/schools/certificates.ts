import type { Stored } from '@domain/records'
import type { ShownCertificate } from '@domain/schools/certificates'
import type { Provides, Services } from '..'
import type { Records } from '../../store'
import { randomInt } from 'node:crypto'
import { formatDate } from '@domain/dates'
import { isSameName } from '../people/names'

type Certificate = Stored & Omit<ShownCertificate, 'ifValid'> & {
  /** By which a project was finished. */
  participationId?: number
}

declare module '../../store' {
  interface Kinds {
    certificate: Certificate
  }
}
declare module '..' {
  interface Services { certificates: Certificates }
}

export const provides: Provides = { certificates: services => new Certificates(services) }

/** Certificates that were given, for whoever wants to know whether one is real. */
export class Certificates {
  private records: Records<Certificate>

  constructor(private services: Pick<Services, 'attempts' | 'store'>) {
    const { store } = services
    this.records = store.records('certificate')
  }

  find(certId: string): ShownCertificate | null {
    const found = certId ? this.records.first({ certId }) : undefined
    if (!found)
      return null
    const { userName, idCard, employer, projectName, gmtStart, gmtEnd } = found
    return {
      certId,
      userName,
      idCard: idCard.replace(/.(?=.{4})/g, '*'),
      employer,
      projectName,
      gmtStart,
      gmtEnd,
      ifValid: !!projectName || gmtEnd >= formatDate(this.services.store.now()),
    }
  }

  /** Of somebody who has finished a project. However often it is fetched, it keeps its number. */
  give(participationId: number, finished: Omit<Certificate, keyof Stored | 'certId' | 'participationId'>): Certificate {
    return this.records.first({ participationId })
      ?? this.records.insert({ ...finished, participationId, certId: this.newNumber(finished.gmtEnd.slice(0, 4)) })
  }

  /** Whoever doubts the corrected one finds the same name. */
  rename(participationId: number, userName: string) {
    this.records.find({ participationId }).forEach(({ id }) => this.records.update(id, { userName }))
  }

  takeBack(participationId: number) {
    this.records.remove({ participationId })
  }

  /** Whoever leaves is still known by name to have finished. Their ID number goes, and isn't asked for any more. */
  erase({ id: userId }: { id: number }) {
    const participationId = this.services.store.records('participation').find({ userId }).map(({ id }) => id)
    this.records.find({ participationId }).forEach(({ id }) => this.records.update(id, { idCard: '' }))
  }

  /** Nobody comes to others' certificates by counting on from their own. */
  private newNumber(year: string): string {
    const certId = `V${year}${String(randomInt(10 ** 8)).padStart(8, '0')}`
    return this.records.count({ certId }) ? this.newNumber(year) : certId
  }

  /** By its number alone, as a printed code leads to it. Nobody finds one by trying. */
  show(certId: string, caller: string) {
    const takeBack = this.begin(certId, caller)
    const found = this.find(certId)
    if (found)
      takeBack()
    return found
  }

  /** By its number and the holder's, or their name where it is of a project. */
  search(certId: string, idCard: string, caller: string) {
    const takeBack = this.begin(certId, caller)
    const found = this.records.first({ certId })
    const isHolders = !found?.idCard || idCard.toUpperCase() === found.idCard
    if (!found || !(isHolders || (found.projectName && isSameName(idCard, found.userName))))
      return null
    takeBack()
    return this.find(certId)
  }

  private begin(certId: string, caller: string) {
    const guess = { caller, at: `certificate ${certId}`, isStranger: true }
    return this.services.attempts.begin(guess, wait => `查询次数过多，请${wait}后再试`)
  }
}
