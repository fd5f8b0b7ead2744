import type { Line } from '../document/line'
import type { PartTopic } from '../words/headings'

/** A part of a document: a heading, and the lines below it. */
export interface Part {
  topic: PartTopic
  title: string
  lines: Line[]
  /** A title that headings.tsv doesn't have, such as 我的足迹. The topic is `custom` until the lines are read. */
  hasUnknownTitle?: boolean
  /** The document itself marks the title as one, as our own files do. */
  isMarked?: boolean
  /** Title and text share a line: "证书：低压电工证". */
  isOneLine?: boolean
  /** Jobs or schools that begin without a heading. */
  isUntitled?: boolean
}
