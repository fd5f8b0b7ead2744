import { availableParallelism } from 'node:os'

const second = 1000
const minute = 60 * second
const hour = 60 * minute
const day = 24 * hour
const MB = 1024 * 1024

/**
 * How much anybody may ask of this server. Nobody reaches these by using the app. Whoever runs it for more people, or
 * on a smaller machine, changes the numbers here.
 *
 * A caller is a signed-in user, a device on which somebody has signed in before, or else a network address, which a
 * whole school may share. A stranger to an account is everybody who isn't signed in to it and never was on this
 * device.
 */

/** So many times within so many milliseconds. */
export type Rate = readonly (readonly [times: number, within: number])[]

/** Whatever changes something, and mails that go out in a user's own name. */
export const changes: Rate = [[300, minute], [6000, day]]
export const ownMails: Rate = [[50, 10 * minute], [200, day]]

/** Codes by SMS and mail. Only those that nobody uses count. A whole lecture hall may share one address. */
export const codes = {
  valid: 5 * minute,
  /** A number gets one code a minute from each caller, unless the last one was used. */
  pause: minute,
  /** What one caller may have sent, to one number and to all: so many before a puzzle comes first, and at all. */
  toOne: [[10, day]] as Rate,
  toAll: [[20, minute], [300, day]] as Rate,
  solved: [[500, minute], [5000, day]] as Rate,
  /** What all strangers together may have sent to one number before a puzzle comes first. */
  byStrangers: [[3, minute], [20, day]] as Rate,
}

/** Wrong passwords and codes. */
export const guesses = {
  /**
   * Those of one caller, at one account and at all, codes apart. In a lecture hall every third may mistype within the
   * same minute, and in a dormitory hundreds in one evening.
   */
  atOne: [[10, 10 * minute], [50, day]] as Rate,
  atAll: [[200, 10 * minute], [1000, day]] as Rate,
  /** Those of all strangers together at one account. */
  byStrangers: [[100, day]] as Rate,
  /** The same of those who have had a code sent there: among them is the owner with a new phone. */
  byStrangersWithCode: [[1000, day]] as Rate,
}

/** Puzzles that one caller may ask for, and miss. */
export const puzzles = {
  asked: [[600, minute]] as Rate,
  missed: [[20, 10 * minute], [300, day]] as Rate,
}

/** Costly work waits in lines: so much is under way at once, and so much one caller may have waiting. */
export interface QueueLimits {
  atOnce: number
  /** Of one caller, under way and waiting. */
  each: number
  /** Of one caller, under way. */
  abreast?: number
}

/** Passwords. Behind one address a lecture hall may wait: so many have their turn before their phones give up. */
export const hashing: QueueLimits = { atOnce: 2, each: 200 }

/** Resumes and posters on paper, by the browser. */
export const printing = {
  // On a single core four take so long that the last are given up.
  atOnce: availableParallelism() > 1 ? 4 : 2,
  each: 6,
  abreast: 2,
  time: minute,
  /** Letters of a resume with everything in it: more is no resume, and its print might never end. */
  text: 300_000,
}

/** Mails and SMS on their way to real servers. One that isn't taken is tried again, each time after a longer pause. */
export const mailing = {
  atOnce: 5,
  each: Infinity,
  abreast: 2,
  /** A hundred at most. */
  batch: 100,
  pause: 30 * second,
  longestPause: hour,
  patience: day,
  /** A server that is crowded is asked so often, each time after a breath, and less where nobody gets in. */
  asks: 20,
  asksInVain: 4,
  breath: second,
  /** So long whoever has asked for a code waits for it to leave, and an SMS for an answer. */
  attention: 10 * second,
  timeouts: { connectionTimeout: 30 * second, greetingTimeout: 30 * second, socketTimeout: 5 * minute },
}

/** So long whoever signs in or pays waits for an answer of WeChat's. */
export const wechatPatience = 10 * second

/** Payments by Alipay and WeChat Pay. */
export const charging = {
  /** So long a page can be paid, and so long before its end it is no longer handed out. */
  valid: 30 * minute,
  rest: 10 * minute,
  /** A page of WeChat's for browsers can be opened so long. */
  h5: 4 * minute,
  /** Clocks may differ by so much. */
  skew: 5 * minute,
  /** So long whoever waits for an answer of a channel gives it. */
  attention: 8 * second,
  /** How often a channel is asked whether an open payment has come. */
  questions: { pause: 10 * second, longestPause: 10 * minute, batch: 50 },
}

/** Money on its way back. One to a bank card takes days; where nobody answers for so long, the staff look at it. */
export const refunding = { pause: 5 * second, longestPause: hour, batch: 50, patience: day }

/**
 * A language model that writes in place of the rules: how long each answer may take, and its bytes. Where apps give up
 * after a minute, all answers for one text come within `inAll`.
 */
export const thinking = { time: 40 * second, inAll: 50 * second, answer: 256 * 1024 }

/** Films of lessons: each is made once, and then kept. The same browser draws them, and resumes keep a place there. */
export const filming = { atOnce: availableParallelism() > 1 ? 2 : 1, each: 4, abreast: 1, time: 2 * minute }

/** Reading what is written in a picture: ten seconds of the same browser, and 500 MB. */
export const recognizing = { atOnce: 1, each: 3, time: 2 * minute }

/** What works in a process of its own, which ends when it needs more than this. */
export interface WorkerLimits extends QueueLimits { time: number, memory: number }

/** Long requests, from their first byte to their answer. A slow one takes a place of its sender's and nobody else's. */
export const receiving = {
  atOnce: Infinity,
  each: 12,
  /** Shorter ones don't count. */
  small: 64 * 1024,
  /** So long anything may take, and then as long as it brings so many bytes a millisecond. */
  patience: 20 * second,
  slowest: 1,
}

/** A page that wants to hear of changes says who it is within this time. So many of one user's may listen at once. */
export const listening = { patience: 10 * second, each: 30, beat: 30 * second }

/** Pictures that have come and are measured: each lies in the memory meanwhile. */
export const checking: QueueLimits = { atOnce: 8, each: 12, abreast: 3 }

/** Reading a resume out of a file. */
export const reading = {
  atOnce: 2,
  each: 3,
  abreast: 1,
  time: 10 * second,
  memory: 700 * MB,
  /** What a plain text may hold, and a Word document without its pictures once it is unpacked. */
  text: MB,
  unpacked: 20 * MB,
}

/** Writing a resume as a Word document. */
export const writing: WorkerLimits = { atOnce: 2, each: 3, abreast: 1, time: 30 * second, memory: 700 * MB }

/** Drawing puzzles and codes to scan. Of a lecture hall behind one address everybody may wait for theirs. */
export const drawing: WorkerLimits = { atOnce: 1, each: 400, time: 10 * second, memory: 700 * MB }

/** So long a process of its own may take to start, and to load what its work needs. */
export const loading = 2 * minute

/** A process of its own that has had nothing to do for so long ends. */
export const idleProcess = 2 * minute

/** The points of a picture. How large a file may be stands in `domain/uploads`, which the app knows, too. */
export const largestPicture = 64_000_000

/** The parts of its file. Real ones have some thousands, and millions would keep everybody else waiting. */
export const mostPictureParts = 100_000

/** All that one user has uploaded, and how much of what the server has made for them to fetch waits at once. */
export const largestStorage = 1024 * MB
export const mostLent = 300

/** So many answers to guests are kept for a minute, should they get lost. Of a lecture hall a thousand may be. */
export const mostRepeats = 2000

/**
 * What is sent beside files: its letters, how deep lists stand in lists, how much stands side by side, and a form's
 * parts.
 */
export const request = { text: MB, deep: 10, entries: 5000, parts: 100 }
