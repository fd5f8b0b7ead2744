/**
 * Values of `code` in the replies to a student's sign-in. Clients also accept the two codes named `…WithMessage`, which
 * this server never sends.
 */
export const signInCodes = {
  signedIn: 0,
  signedInWithMessage: 10,
  needsPhone: 20,
  needsPhoneWithMessage: 21,
  needsPassword: -1,
} as const
