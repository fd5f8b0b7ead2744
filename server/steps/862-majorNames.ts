/** So can those whose owner has written 专业 behind the name: "会计学专业". */
export { change } from './655-directions'
