import type { PersonalityAnswers } from './personality'

/**
 * What each call gives beside its code and message, under its path: the server must answer it, and the app may rely on
 * it. `void` is a call that only says that it is done.
 */
export interface Answers extends PersonalityAnswers {}

export type { ListPage } from '../calls'
