/** Something that waits for a person of the staff. */
export interface Matter {
  id: number
  title: string
  details: string
}

export interface Queue {
  title: string
  waiting(): Matter[]
  /** What can be decided, in the words of the buttons. */
  choices: string[]
  decide(id: number, choice: string, remark: string): void
}

/** The queues that /desk shows. An area adds its own: `desk.queues.push({ … })`. */
export class Desk {
  queues: Queue[] = []
}
