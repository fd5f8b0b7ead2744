import type { Step } from '.'

/** Searches no longer need an index of positions' texts. */
export const change: Step = ({ store }) => {
  store.run('drop table if exists "positionTextPiece"; drop table if exists "positionText"')
}
