/** Experiences left in Chinese cost an English resume more: stored scores follow. */
export { change } from './500-scores'
