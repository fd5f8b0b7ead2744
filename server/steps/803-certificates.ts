import type { Step } from '.'
import { correct } from './correct'

/** Corrects the name of the certificate in sample projects and camps, and the length of a sample course. */
export const change: Step = (services) => {
  const { records } = services.projects
  for (const { id, details } of records.find({ ifSample: 1 })) {
    const gains = details.gains.map(gain => gain.replace(/(?:^|(?<=、))[^，、]+证书/, '结业证书'))
    records.update(id, { details: { ...details, gains } })
  }
  correct(services, 'veltoProject', { '结业证书、故事册两本': '结业证书、一本印好的故事册' })
  correct(services, 'jobTrainingCamp', { '怎样拿到结营证书？': '怎样拿到结业证书？' })
  correct(services, 'course', { '签字之前花两个小时，': '签字之前花二十分钟，' })
}
