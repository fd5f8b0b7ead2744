/** Who has worked since school isn't asked for grades any more: stored scores follow. */
export { change } from './500-scores'
