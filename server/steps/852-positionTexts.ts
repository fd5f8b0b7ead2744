import type { Step } from '.'

/** Deletes an index of the texts of positions that searches no longer use. */
export const change: Step = ({ store }) => {
  store.run('drop table if exists "positionTextPiece"; drop table if exists "positionText"')
}
