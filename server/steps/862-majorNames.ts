/** Looks up majors once more: names that end in 专业, such as "会计学专业", are now found, too. */
export { change } from './655-directions'
