import type { Draft, StoredTutor, TutorInfo } from '@domain/records'
import type { Provides } from '..'
import type { Records, Store } from '../../store'
import { teachingStates, tutorStates } from '@domain/tutors/tutorStates'
import { refuseIf } from '../../refusals'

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
  status: tutorStates.applied,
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

/** Tutors. Unless a method says otherwise, it only finds those who currently sell services. */
export class Tutors {
  /** All stored tutors. Public lists must filter by `tutorStates.selling` and use `shown`. */
  readonly records: Records<StoredTutor>

  constructor(store: Store) {
    this.records = store.records('tutorInfo')
  }

  /** A tutor without their private data. */
  shown = ({ tutorName: _, phoneNumber: __, ...tutor }: StoredTutor): TutorInfo => tutor

  all() {
    return this.records.find({ status: tutorStates.selling }).map(this.shown)
  }

  get(id: unknown) {
    const tutor = this.records.get(id)
    return tutor?.status === tutorStates.selling ? this.shown(tutor) : undefined
  }

  /** The tutor with this user account. */
  of({ id: userId }: { id: number }) {
    const tutor = this.records.first({ userId, status: tutorStates.selling })
    return tutor && this.shown(tutor)
  }

  /** A tutor who teaches lessons, whether they sell services or not. */
  teacherOf({ id: userId }: { id: number }) {
    return this.records.first({ userId, status: teachingStates })
  }

  /** The user's own record, even if the staff haven't accepted it yet. */
  own({ id: userId }: { id: number }) {
    const { applied, selling, lecturing, registered } = tutorStates
    return this.records.first({ userId, status: [applied, selling, lecturing, registered] })
  }

  /** Display names are unique, because courses and camps refer to tutors by name. Returning tutors keep their name. */
  checkName(tutorNameEn: string, { id, userId }: Partial<Pick<StoredTutor, 'id' | 'userId'>>) {
    const others = this.records.find({ tutorNameEn }).filter(other => other.id !== id)
    const isTaken = others.some(other => !userId || other.userId !== userId)
    refuseIf(isTaken ? '已经有导师用这个昵称，请换一个' : undefined)
  }

  add(tutor: Partial<Draft<StoredTutor>>) {
    return this.records.insert({ ...blankTutor, ...tutor })
  }

  /** Deletes the private data of a former tutor who closes their account. */
  erase({ id: userId }: { id: number }) {
    this.records.find({ userId }).forEach(({ id }) => this.records.update(id, { tutorName: '', phoneNumber: '' }))
  }
}
