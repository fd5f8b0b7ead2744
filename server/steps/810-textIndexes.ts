import type { Step } from '.'

/** Two kinds of full-text indexes have become one. The new ones fill themselves when somebody searches. */
export const change: Step = ({ store }) => {
  for (const index of ['post_words', 'interviewText'])
    store.run(`drop table if exists "${index}Piece"; drop table if exists "${index}"`)
}
