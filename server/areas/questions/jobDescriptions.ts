import type { Stored } from '@domain/records'
import type { Area } from '../../api'
import { freeDescriptions } from '@domain/questions/prediction'
import { jobs as jobTable } from '@domain/tables/jobs'
import { Refusal } from '../../refusals'
import { describeJob } from '../../services/questions/jobDescription'
import { Containing } from '../../store'

declare module '../../store' {
  interface Kinds {
    /** `state` is 0 until the staff have reviewed the description, then 1 (accepted) or -1 (rejected). */
    jobDescription: Stored & { userId: number, jobId: number, name: string, content: string, state: 0 | 1 | -1 }
  }
}

/** How many job descriptions by users are offered as templates for a job. */
const maxShown = 20

/** Templates for the description of a job: a standard one, and those that users have sent. */
export const jobDescriptions: Area = ({ post, guest }, { desk, store }) => {
  const userDescriptions = store.records('jobDescription')

  guest.get('common/newjobthreedesctemp/getJobDescTempByJobIdFromGenerateInterview', ({ query: { jobId, workYear } }) => {
    const job = jobTable.find(({ id }) => id === jobId)
    const standard = job ? [describeJob({ jobName: job.nameThree, workYear })] : []
    const ofUsers = userDescriptions.find({ jobId, name: new Containing(workYear), state: 1 }, { limit: maxShown })
    const descriptions = new Set([...standard, ...ofUsers.map(({ content }) => content)])
    return { list: [...descriptions].map(templateContent => ({ templateContent })) }
  })

  // Descriptions are found by their job, which must be in the table.
  post('common/newjobthreedesctemp/save', ({ user, body: { templateName: name, templateContent: content, jobThreeId: jobId } }) => {
    if (content && jobTable.some(({ id }) => id === jobId) && !userDescriptions.count({ jobId, content }))
      userDescriptions.insert({ userId: user.id, jobId, name, content, state: 0 })
  })

  desk.queues.push({
    title: '待审核的岗位描述',
    choices: ['通过', '不采用'],
    remark: '',
    waiting: (byId, limit) =>
      userDescriptions
        .find({ state: 0, ...byId }, limit)
        .map(({ id, name, content }) => ({ id, title: name, details: content })),
    decide: (id, choice) => void userDescriptions.update(id, { state: choice === '通过' ? 1 : -1 }),
  })
}

/** Generates descriptions if no template suits the user. */
export const generatedDescriptions: Area = ({ waiting }, { aiTasks }) => {
  aiTasks.offers('jobDescription', {
    name: 'AI生成岗位描述',
    price: user => aiTasks.countRuns(user, 'jobDescription') < freeDescriptions ? 0 : 1,
    write: describeJob,
    // Users don't pay for a text that they have already seen: their last one, or the standard one.
    isWorthPaying: (job, text) => !job.made || ![job.made, describeJob(job)].includes(text),
  })

  waiting.post('app/project/interviewinfo/generateJD', async ({ user, body }) => {
    if (!body.jobName)
      throw new Refusal('请先填写岗位名称')
    const generateJD = await aiTasks.generate('jobDescription', user, body)
    return { generateJD }
  })
}
