import type { Step } from '.'

/** A hotel's trainees don't work in its office: whoever looked for 行政 found them first. */
export const change: Step = ({ jobs: { records } }) =>
  records.find({ jobName: '酒店管理实习生', jobThree: '行政实习生', ifSample: 1 })
    .forEach(({ id }) => records.update(id, { jobThree: '酒店经理' }))
