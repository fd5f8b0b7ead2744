const second = 1000
const minute = 60 * second
const MB = 1024 * 1024

/**
 * How much anybody may ask of this server. Nobody reaches these by using the app; who runs it for more people, or on a
 * smaller machine, changes the numbers here.
 */

/** A file that somebody sends. */
export const largestFile = 20 * MB

/** Reading a resume out of a file: in a process of its own, which ends when it needs more than this. */
export const reading = {
  /** What a plain text may hold, and a Word document without its pictures once it is unpacked. */
  text: MB,
  unpacked: 20 * MB,
  time: 10 * second,
  memory: 700 * MB,
  /** So many files at once, and so many that one caller may have waiting. */
  atOnce: 2,
  each: 3,
}

/** Drawing puzzles and codes to scan, in a process of its own as well. */
export const drawing = {
  time: 10 * second,
  memory: 700 * MB,
  atOnce: 1,
  each: 5,
}

/** A process of its own that had nothing to do for so long ends. */
export const idleProcess = 2 * minute
