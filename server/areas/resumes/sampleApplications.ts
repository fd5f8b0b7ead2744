/*
 * Lets users offer a resume of their own as a public sample, and gives the staff two queues at the
 * desk to decide on it. The call and both queues share the `offered` records, and the status of a
 * record decides where it appears: 'submitted' in the first queue, 'published' in the second.
 * Decisions in either queue end with a message to the user.
 */
import type { Area } from '../../api'
import { Refusal } from '../../refusals'
import { publicPageOf } from '../../services/resumes/sharedResumes'

/** Users offer good resumes as samples for others, and the staff decides. */
export const sampleApplications: Area = ({ post }, { resumes, desk, messages, userLabels, catalogue }) => {
  const { published } = catalogue
  const { offered } = published

  post('app/modulecases/tmplresume/applyBigCowCv', ({ user, body }) => {
    const { id, resumeName: name, expectIndustry: industry, expectJob: job, school, apply = 0, ...hidden } = body
    const resume = resumes.owned(id, user)
    if (!name || !industry || !job || !school)
      throw new Refusal('请填写完整信息')
    // Only a published record blocks another application. After a refusal, the same resume can be
    // offered again.
    if (offered.count({ resumeId: resume.id, status: 'published' }))
      throw new Refusal('这份简历已经作为模板展示')
    // While the application waits, a new one replaces it, so that the latest choice of hidden parts counts.
    const application = { name, industry, job, school, lang: resume.lang, apply, ...hidden }
    // The status is part of the key, so a refused record isn't matched and stays beside the new
    // one.
    offered.put({ userId: user.id, resumeId: resume.id, status: 'submitted' }, application)
  })

  desk.queues.push({
    title: '大牛简历申请',
    choices: ['通过', '不通过'],
    waiting: (byId, limit) => offered.find({ status: 'submitted', ...byId }, limit)
      .map(({ id, name, industry, job, school, resumeId }) => {
        // The resume may be gone by the time the staff looks, hence the empty date as a fallback.
        const resume = resumes.records.get(resumeId)
        const tags = published.tags({ resumeId })
        const summary = [industry, job, school, ...tags.map(tag => `#${tag}`)].join(' · ')
        return { id, title: name, details: `${summary}\n${publicPageOf(resume)}\n最后修改：${resume?.gmtModify ?? ''}` }
      }),
    decide(id, choice, remark) {
      const { userId, name, resumeId } = offered.get(id)!
      // Approval returns early. Whatever else is chosen counts as a refusal and continues below.
      if (choice === '通过') {
        const { tmplId } = published.publish(offered.get(id)!)
        const page = `/pages/packageA/mall/tmplMallDetail?tmplId=${tmplId}`
        return messages.notify(userId, '大牛简历已通过审核', `“${name}”已在模板商城展示，谢谢您帮到更多人`, page)
      }
      offered.update(id, { status: 'refused' })
      const text = `“${name}”暂未入选：${remark}修改后可以再次申请`
      messages.notify(userId, '大牛简历未通过审核', text, `/pages/cv/applyDaniuCv1?cvId=${resumeId}`)
    },
  }, {
    title: '展示中的大牛简历',
    choices: ['停止展示'],
    remark: '',
    ifFinal: true,
    ifAnytime: true,
    waiting: (byId, limit) => offered.find({ status: 'published', ...byId }, limit)
      .map(({ id, name, userId }) => ({ id, title: name, details: `${userLabels.of(userId)}，可以随时要求撤回` })),
    decide(id) {
      const { userId, name } = offered.get(id)!
      published.withdraw({ id })
      messages.notify(userId, '大牛简历已停止展示', `“${name}”不再作为模板展示`)
    },
  })
}
