import type { Step } from '.'

/** Deletes the stored lists of jobs that are similar to a career goal. They are now computed when they are shown. */
export const change: Step = ({ store }) => {
  store.run('drop table if exists "jobLeads"')
}
