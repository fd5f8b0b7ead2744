import type { Stored } from '@domain/records'
import type { Area } from '../../api'
import { plainLines } from '@domain/richText'
import { jobs as jobTable } from '@domain/tables/jobs'

declare module '../../store' {
  interface Kinds {
    /** `state` is 0 until somebody has read it, then 1, or -1 where it isn't shown. */
    jobDescription: Stored & { userId: number, jobId: number, name: string, content: string, state: 0 | 1 | -1 }
  }
}

/** More of either kind nobody leafs through. */
const most = 20

/** Descriptions of a job to begin with: those of employers, and what users have handed in. */
export const jobDescriptions: Area = ({ post, guest }, { desk, jobs, store }) => {
  const handedIn = store.records('jobDescription')

  guest.get('common/newjobthreedesctemp/getJobDescTempByJobIdFromGenerateInterview', ({ query: { jobId } }) => {
    const job = jobTable.find(({ id }) => id === jobId)
    const positions = job ? jobs.sameWork(job.nameThree, most) : []
    const ofEmployers = positions.map(({ jobDescription }) => plainLines(jobDescription))
    const ofUsers = handedIn.find({ jobId, state: 1 }, { limit: most }).map(({ content }) => content)
    return { list: [...ofEmployers, ...ofUsers].map(templateContent => ({ templateContent })) }
  })

  // One for no job of the table could never be found again.
  post('common/newjobthreedesctemp/save', ({ user, body: { templateName: name, templateContent: content, jobThreeId: jobId } }) => {
    if (content && jobTable.some(({ id }) => id === jobId) && !handedIn.count({ jobId, content }))
      handedIn.insert({ userId: user.id, jobId, name, content, state: 0 })
  })

  desk.queues.push({
    title: '待审核的岗位描述',
    choices: ['通过', '不采用'],
    remark: '',
    waiting: (one, first) =>
      handedIn
        .find({ state: 0, ...one }, first)
        .map(({ id, name, content }) => ({ id, title: name, details: content })),
    decide: (id, choice) => void handedIn.update(id, { state: choice === '通过' ? 1 : -1 }),
  })
}
