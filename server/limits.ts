import { availableParallelism } from 'node:os'

const second = 1000
const minute = 60 * second
const hour = 60 * minute
const day = 24 * hour
const MB = 1024 * 1024

/**
 * The limits of this server. Normal use stays far below them. Adjust them for more users or for a smaller machine.
 *
 * A "caller" is a signed-in user, the last user of a device, or else a network address, which a whole school may share.
 * A "stranger" to an account isn't signed in to it, and never was on this device.
 */

/** A rate limit: at most `times` requests within a period in milliseconds. Several such limits can apply together. */
export type Rate = readonly (readonly [times: number, within: number])[]

/** Requests that change something, and mails that users send in their own name. */
export const changeRate: Rate = [[300, minute], [6000, day]]
export const userMailRate: Rate = [[50, 10 * minute], [200, day]]

/** Verification codes by SMS and mail. Used codes don't count. A whole lecture hall may share one address. */
export const codeLimits = {
  valid: 5 * minute,
  /** The pause between two codes from one caller to one number, unless the first was used. */
  pause: minute,
  /**
   * Codes that one caller may request: for one number, for all numbers without solving a CAPTCHA, and for all numbers
   * in total.
   */
  perNumber: [[10, day]] as Rate,
  withoutCaptcha: [[20, minute], [300, day]] as Rate,
  total: [[500, minute], [5000, day]] as Rate,
  /** Codes that all strangers together may request for one number without solving a CAPTCHA. */
  byStrangers: [[3, minute], [20, day]] as Rate,
}

/** Wrong passwords and verification codes. */
export const guessLimits = {
  /**
   * Guesses of one caller: at one account, and at all accounts, where passwords and codes count separately. In a
   * lecture hall every third student may mistype within the same minute, and in a dormitory hundreds in one evening.
   */
  perAccount: [[10, 10 * minute], [50, day]] as Rate,
  total: [[200, 10 * minute], [1000, day]] as Rate,
  /** Guesses of all strangers together at one account. */
  byStrangers: [[100, day]] as Rate,
  /** Guesses of all strangers who have requested a code for the account: the owner with a new phone is one of them. */
  byStrangersWithCode: [[1000, day]] as Rate,
}

/** CAPTCHAs that one caller may request, and fail. */
export const captchaLimits = {
  requests: [[600, minute]] as Rate,
  failures: [[20, 10 * minute], [300, day]] as Rate,
}

/** Limits of a `WorkQueue`. */
export interface QueueLimits {
  /** How many jobs run at the same time. */
  concurrency: number
  /** How many jobs one caller may have, running and waiting. */
  maxPerCaller: number
  /** How many jobs of one caller run at the same time. The default is `concurrency`. */
  concurrencyPerCaller?: number
}

/**
 * Password hashing. A whole lecture hall may sign in from one address. 200 of them get a reply before their phones time
 * out.
 */
export const hashingLimits: QueueLimits = { concurrency: 2, maxPerCaller: 200 }

/** Printing resumes and posters with the browser. */
export const printLimits = {
  // On a single core, four prints at the same time are so slow that they time out.
  concurrency: availableParallelism() > 1 ? 4 : 2,
  maxPerCaller: 6,
  concurrencyPerCaller: 2,
  time: minute,
  /** The length of a resume as JSON. A longer one isn't a real resume, and its print might never end. */
  text: 300_000,
}

/** Delivery of mails and SMS to real servers. Failed ones are retried after ever longer pauses. */
export const mailLimits = {
  concurrency: 5,
  maxPerCaller: Infinity,
  concurrencyPerCaller: 2,
  /** How many waiting messages are read at once: at most 100, the largest page of records. */
  batch: 100,
  pause: 30 * second,
  longestPause: hour,
  giveUpAfter: day,
  /** How often a message to a busy server is retried. The second limit applies if no other message was accepted. */
  busyRetries: 20,
  busyRetriesWithoutProgress: 4,
  busyPause: second,
  /** How long to wait for the delivery of a verification code, and for the reply of the SMS server. */
  replyTimeout: 10 * second,
  timeouts: { connectionTimeout: 30 * second, greetingTimeout: 30 * second, socketTimeout: 5 * minute },
}

/** How long sign-in and payment wait for WeChat's API. */
export const wechatTimeout = 10 * second

/** Payments by Alipay and WeChat Pay. */
export const paymentLimits = {
  /** How long a payment page is valid. It isn't offered again if less than `minTimeLeft` is left. */
  valid: 30 * minute,
  minTimeLeft: 10 * minute,
  /** How long WeChat's payment page for browsers (H5) can be opened. */
  h5: 4 * minute,
  /** The tolerated difference between the clocks of this server and the payment channel. */
  skew: 5 * minute,
  /** How long a request to Alipay or WeChat Pay may take. */
  requestTimeout: 8 * second,
  /** How often the status of an open payment is queried. */
  queries: { pause: 10 * second, longestPause: 10 * minute, batch: 50 },
}

/**
 * Refunds. A refund to a bank card takes days. If its state is still unknown after a day, the staff have to check it.
 */
export const refundLimits = { pause: 5 * second, longestPause: hour, batch: 50, giveUpAfter: day }

/**
 * Requests to the language model. `timeout` is for one request. `totalTimeout` is for all requests that one text needs,
 * but only if the app waits for the text, which it does for a minute at most.
 */
export const modelLimits = { timeout: 40 * second, totalTimeout: 50 * second, maxBytes: 256 * 1024 }

/**
 * Rendering the videos of lessons. Few run at the same time, because the printing of resumes uses the same browser, and
 * must not wait for videos.
 */
export const videoLimits = {
  concurrency: availableParallelism() > 1 ? 2 : 1,
  maxPerCaller: 4,
  concurrencyPerCaller: 1,
  time: 2 * minute,
}

/** Recognizing text in pictures (OCR). It takes ten seconds and 500 MB in the same browser. */
export const ocrLimits = { concurrency: 1, maxPerCaller: 3, time: 2 * minute }

/** Limits of a `WorkerPool`: a process that exceeds its time or memory is killed. */
export interface WorkerLimits extends QueueLimits { time: number, memory: number }

/**
 * Large requests, from their first byte to the reply. As each caller has slots of their own, slow uploads don't block
 * other callers.
 */
export const largeRequestLimits = {
  concurrency: Infinity,
  maxPerCaller: 12,
  /** Smaller requests aren't limited. */
  minSize: 64 * 1024,
  /** The time allowed for any request, and the minimum speed of those that take longer. */
  baseTime: 20 * second,
  bytesPerMs: 1,
}

/** WebSocket connections: the time until a page must have sent its session token, and the connections per user. */
export const liveLimits = { signInTimeout: 10 * second, perUser: 30, pingInterval: 30 * second }

/** Checking uploaded pictures, which are in memory meanwhile. */
export const pictureChecks: QueueLimits = { concurrency: 8, maxPerCaller: 12, concurrencyPerCaller: 3 }

/** Importing resumes from files. */
export const importLimits = {
  concurrency: 2,
  maxPerCaller: 3,
  concurrencyPerCaller: 1,
  time: 10 * second,
  memory: 700 * MB,
  /** The largest plain text, and the largest unpacked Word document without its pictures. */
  text: MB,
  unpacked: 20 * MB,
}

/** Exporting resumes as Word documents. */
export const wordExportLimits: WorkerLimits = {
  concurrency: 2,
  maxPerCaller: 3,
  concurrencyPerCaller: 1,
  time: 30 * second,
  memory: 700 * MB,
}

/** Drawing CAPTCHAs and QR codes. A whole lecture hall behind one address may wait for theirs. */
export const drawingLimits: WorkerLimits = { concurrency: 1, maxPerCaller: 400, time: 10 * second, memory: 700 * MB }

/** How long a worker process may take to start, and to load the modules of a task. */
export const workerStartTimeout = 2 * minute

/** How long idle worker processes are kept. */
export const workerIdleTimeout = 2 * minute

/** The largest picture in pixels. The largest file is in `domain/uploads`, as the app checks it, too. */
export const maxPicturePixels = 64_000_000

/** The most chunks in a picture's file. Real files have some thousands; millions would block the server. */
export const maxPictureChunks = 100_000

/** The total size of a user's uploads, and the number of their temporary files, such as exports. */
export const maxStoragePerUser = 1024 * MB
export const maxTemporaryFiles = 300

/**
 * Replies to guests that are kept for a minute in case they are requested again. A lecture hall may need a thousand.
 */
export const maxGuestReplies = 2000

/**
 * The body of a request without its files: its characters, how deep lists are nested, the values on one level, and the
 * parts of a form.
 */
export const bodyLimits = { text: MB, maxDepth: 10, entries: 5000, parts: 100 }
