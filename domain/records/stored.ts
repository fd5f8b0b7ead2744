/** The fields that the store adds to every record. Times are texts like "2026-03-01 08:30:00". */
export interface Stored {
  id: number
  gmtCreate: string
  gmtModify: string
}

/** The author's province or country according to their IP address, if known. */
export interface WithIpTerritory { ipTerritory?: string }

/** A record that hasn't been stored yet. */
export type Draft<T> = Omit<T, keyof Stored>
