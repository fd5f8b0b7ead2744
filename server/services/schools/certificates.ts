import type { Stored } from '@domain/records'
import type { ShownCertificate } from '@domain/schools/certificates'
import type { Provides, Services } from '..'
import type { Records } from '../../store'
import { randomInt } from 'node:crypto'
import { formatDate } from '@domain/dates'
import { isSameName } from '../people/names'

type Certificate = Stored & Omit<ShownCertificate, 'ifValid'> & {
  /** The project participation that the certificate was issued for. */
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

/** Issued certificates, and the public check whether one is genuine. */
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

  /** Issues the certificate for a completed project. Repeated calls return the same one. */
  give(participationId: number, finished: Omit<Certificate, keyof Stored | 'certId' | 'participationId'>): Certificate {
    return this.records.first({ participationId })
      ?? this.records.insert({ ...finished, participationId, certId: this.newNumber(finished.gmtEnd.slice(0, 4)) })
  }

  rename(participationId: number, userName: string) {
    this.records.find({ participationId }).forEach(({ id }) => this.records.update(id, { userName }))
  }

  takeBack(participationId: number) {
    this.records.remove({ participationId })
  }

  /** When users close their account, their certificates keep the name, but lose the ID number. */
  erase({ id: userId }: { id: number }) {
    const participationId = this.services.store.records('participation').find({ userId }).map(({ id }) => id)
    this.records.find({ participationId }).forEach(({ id }) => this.records.update(id, { idCard: '' }))
  }

  /** Numbers are random, so that other certificates can't be found by counting. */
  private newNumber(year: string): string {
    const certId = `V${year}${String(randomInt(10 ** 8)).padStart(8, '0')}`
    return this.records.count({ certId }) ? this.newNumber(year) : certId
  }

  /** Finds a certificate by its number only, as the QR code on it does. Failed attempts are limited. */
  show(certId: string, caller: string) {
    const undoAttempt = this.countAttempt(certId, caller)
    const found = this.find(certId)
    if (found)
      undoAttempt()
    return found
  }

  /** Finds a certificate by its number and the holder's ID number. For projects, the holder's name works, too. */
  search(certId: string, idCard: string, caller: string) {
    const undoAttempt = this.countAttempt(certId, caller)
    const found = this.records.first({ certId })
    const isHolders = !found?.idCard || idCard.toUpperCase() === found.idCard
    if (!found || !(isHolders || (found.projectName && isSameName(idCard, found.userName))))
      return null
    undoAttempt()
    return this.find(certId)
  }

  private countAttempt(certId: string, caller: string) {
    const guess = { caller, target: `certificate ${certId}`, isStranger: true }
    return this.services.attempts.begin(guess, wait => `查询次数过多，请${wait}后再试`)
  }
}
