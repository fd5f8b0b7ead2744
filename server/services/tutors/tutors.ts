import type { Draft, StoredTutor, TutorInfo } from '@domain/records'
import type { Provides } from '..'
import type { Records, Store } from '../../store'
import { check } from '../../refusals'

declare module '../../store' {
  interface Kinds {
    tutorInfo: StoredTutor
  }
}

declare module '..' {
  interface Services { tutors: Tutors }
}

export const provides: Provides = { tutors: ({ store }) => new Tutors(store) }

export const blankTutor: Draft<StoredTutor> = {
  status: 0,
  tutorNameEn: '',
  tutorName: '',
  phoneNumber: '',
  photo: '',
  job: '',
  fileName: [],
  slogan: '',
  introduction: '',
  company: '',
  position: '',
  workYear: 0,
  industry: '',
  education: '',
  cities: [],
  languages: [],
  experiences: [],
  ifCertification: 0,
  ifFirstOrderDiscount: 0,
}

/** The `status` of those who give lessons. */
export const lecturing: StoredTutor['status'][] = [1, 2]

/** Who is a tutor: whoever teaches at the moment. Nobody else is shown as one, paid as one or can be booked. */
export class Tutors {
  /** For lists of one's own, with `status: 1` and `shown`. */
  readonly records: Records<StoredTutor>

  constructor(store: Store) {
    this.records = store.records('tutorInfo')
  }

  /** What everybody may see. */
  shown = ({ tutorName: _, phoneNumber: __, ...tutor }: StoredTutor): TutorInfo => tutor

  all() {
    return this.records.find({ status: 1 }).map(this.shown)
  }

  get(id: unknown) {
    const tutor = this.records.get(id)
    return tutor?.status === 1 ? this.shown(tutor) : undefined
  }

  /** The tutor whose account this is. */
  of({ id: userId }: { id: number }) {
    const tutor = this.records.first({ userId, status: 1 })
    return tutor && this.shown(tutor)
  }

  /** Whoever gives lessons, whether they sell anything or not. */
  lecturing({ id: userId }: { id: number }) {
    return this.records.first({ userId, status: lecturing })
  }

  /** The user's own record, also while they wait to be accepted. */
  own({ id: userId }: { id: number }) {
    return this.records.first({ userId, status: [0, 1, 2, 3] })
  }

  /** Courses and camps know their tutors by the name that is shown: no two have the same. Who comes back has theirs. */
  checkName(tutorNameEn: string, { id, userId }: Partial<Pick<StoredTutor, 'id' | 'userId'>>) {
    const others = this.records.find({ tutorNameEn }).filter(other => other.id !== id)
    const isTaken = others.some(other => !userId || other.userId !== userId)
    check(isTaken ? '已经有导师用这个昵称，请换一个' : undefined)
  }

  add(tutor: Partial<Draft<StoredTutor>>) {
    return this.records.insert({ ...blankTutor, ...tutor })
  }

  /** What only the house knew of a former tutor goes with their account. */
  erase({ id: userId }: { id: number }) {
    this.records.find({ userId }).forEach(({ id }) => this.records.update(id, { tutorName: '', phoneNumber: '' }))
  }
}
