import type { Provides, Services } from '..'
import { addDays } from '@domain/dates'

declare module '..' {
  interface Services { accounts: Accounts }
}

export const provides: Provides = { accounts: services => new Accounts(services) }

interface User { id: number }

type Dependencies = Pick<
  Services,
  | 'aiPoints' | 'bank' | 'accountRecords' | 'certificates' | 'coupons' | 'deadlines' | 'files' | 'invitations'
  | 'memberships' | 'outbox' | 'points' | 'profiles' | 'projectApplications' | 'publishedSamples' | 'questions' | 'resumeLinks'
  | 'resumes' | 'store' | 'tutors' | 'tutorWork' | 'users'
>

/** Closes and merges accounts. */
export class Accounts {
  constructor(private services: Dependencies) {
    services.deadlines.on('closedAccount', id => this.close({ id }))
  }

  /** Closes an account and deletes its data. Data that is still needed, such as unsent mails, is deleted later. */
  close(user: User) {
    const { services } = this
    // Callback requests for projects have no user id, only a phone number.
    const { tel: phone = '', email = '' } = services.users.get(user.id) ?? {}
    services.store.records('programmeLead').remove({ phone })
    services.tutorWork.eraseTexts(user)
    services.profiles.erase(user)
    services.questions.erase(user)
    services.bank.erase(user)
    services.publishedSamples.withdraw({ userId: user.id })
    services.resumes.erase(user)
    services.resumeLinks.erase(user)
    services.certificates.erase(user)
    services.tutors.erase(user)
    const isSending = services.outbox.erase(user, [phone, email].filter(Boolean))
    const isNeeded = services.projectApplications.erase(user) || isSending
    services.accountRecords.remove(user)
    services.users.erase(user)
    services.files.erase(user, services.accountRecords.shownFiles(user))
    if (isNeeded)
      services.deadlines.set('closedAccount', user.id, addDays(services.store.now(), 1))
  }

  /** Merges one of a person's two accounts into the other one. Benefits are moved, everything else is deleted. */
  merge(user: User, kept: User) {
    const { aiPoints, coupons, invitations, memberships, points } = this.services
    invitations.handOver(user, kept)
    coupons.handOver(user, kept)
    memberships.handOver(user, kept)
    points.add(kept, points.balance(user), '合并账号')
    aiPoints.add(kept, aiPoints.balance(user), '合并账号')
    this.close(user)
  }
}
