import type { Step } from '.'

/** Other jobs beside a goal are found anew whenever it is looked at. */
export const change: Step = ({ store }) => {
  store.run('drop table if exists "jobLeads"')
}
