import type { Step } from '.'

/** Deletes two full-text indexes that were replaced by new ones, which are built on the first search. */
export const change: Step = ({ store }) => {
  for (const index of ['post_words', 'interviewText'])
    store.run(`drop table if exists "${index}Piece"; drop table if exists "${index}"`)
}
