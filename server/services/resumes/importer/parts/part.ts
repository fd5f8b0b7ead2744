import type { Line } from '../document/line'
import type { PartTopic } from '../words/headings'

/** A part of a document: a heading, and the lines below it. */
export interface Part {
  topic: PartTopic
  title: string
  lines: Line[]
  /** A title that headings.tsv doesn't have, such as 我的足迹. The topic is `custom` until the lines are read. */
  hasUnknownTitle?: boolean
  /** Whether the file itself marks the title as a title, as this app's own files do. */
  isMarked?: boolean
  /** Whether title and text share a line: "证书：低压电工证". */
  isOneLine?: boolean
  /** Whether the part has jobs or schools that begin without a heading. */
  isUntitled?: boolean
}
