/** The records that app and server exchange, one file for each area. */
export * from './career'
export * from './community'
export * from './communityPeople'
export * from './courses'
export * from './evaluations'
export * from './home'
export * from './jobs'
export * from './mall'
export * from './mockInterview'
export * from './money'
export * from './people'
export * from './personality'
export * from './projects'
export * from './promotion'
export * from './questions'
export * from './resumes'
export * from './tutors'
export * from './tutorWork'

/** What the store adds to every record. Times are texts like "2026-03-01 08:30:00". */
export interface Stored {
  id: number
  gmtCreate: string
  gmtModify: string
}

/** Where its writer's network was, as far as that was known. */
export interface Placed { ipTerritory?: string }

/** A record as it is handed to the store. */
export type Draft<T> = Omit<T, keyof Stored>
