import type { Step } from '.'

/** Other jobs beside a goal are found anew when it is next looked at: some had nothing to do with it. */
export const change: Step = ({ store }) => {
  store.records('jobLeads').remove({})
}
