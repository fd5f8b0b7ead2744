import type { Stored } from '@domain/records'
import type { Area } from '../../api'
import { freeDescriptions } from '@domain/questions/prediction'
import { jobs as jobTable } from '@domain/tables/jobs'
import { Refusal } from '../../refusals'
import { describeJob } from '../../services/questions/jobDescription'
import { Containing } from '../../store'

declare module '../../store' {
  interface Kinds {
    /** `state` is 0 until somebody has read it, then 1, or -1 where it isn't shown. */
    jobDescription: Stored & { userId: number, jobId: number, name: string, content: string, state: 0 | 1 | -1 }
  }
}

/** More nobody leafs through. */
const most = 20

/** Descriptions of a job to begin with, for whoever has worked so long: a common one, and what users have handed in. */
export const jobDescriptions: Area = ({ post, guest }, { desk, store }) => {
  const handedIn = store.records('jobDescription')

  guest.get('common/newjobthreedesctemp/getJobDescTempByJobIdFromGenerateInterview', ({ query: { jobId, workYear } }) => {
    const job = jobTable.find(({ id }) => id === jobId)
    const common = job ? [describeJob({ jobName: job.nameThree, workYear })] : []
    const ofUsers = handedIn.find({ jobId, name: new Containing(workYear), state: 1 }, { limit: most })
    const all = new Set([...common, ...ofUsers.map(({ content }) => content)])
    return { list: [...all].map(templateContent => ({ templateContent })) }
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

/** Descriptions that are made, for whoever finds none. */
export const describedJobs: Area = ({ waiting }, { aiTasks }) => {
  aiTasks.offers('jobDescription', {
    name: 'AI生成岗位描述',
    price: user => aiTasks.times(user, 'jobDescription') < freeDescriptions ? 0 : 1,
    write: describeJob,
    // Whoever was given any has had the common one, too.
    worth: (job, text) => !job.made || ![job.made, describeJob(job)].includes(text),
  })

  waiting.post('app/project/interviewinfo/generateJD', async ({ user, body }) => {
    if (!body.jobName)
      throw new Refusal('请先填写岗位名称')
    const generateJD = await aiTasks.ask('jobDescription', user, body)
    return { generateJD }
  })
}
