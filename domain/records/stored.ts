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
