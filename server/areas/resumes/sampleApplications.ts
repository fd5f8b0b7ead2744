import type { Area } from '../../api'
import { Refusal } from '../../refusals'
import { pageOf } from '../../services/resumes/shared'

/** Good resumes are offered as samples for others. */
export const sampleApplications: Area = ({ post }, { resumes, desk, catalogue: { published } }) => {
  const { offered } = published

  post('app/modulecases/tmplresume/applyBigCowCv', ({ user, body }) => {
    const { id, resumeName: name, expectIndustry: industry, expectJob: job, school, apply = 0, ...hidden } = body
    const resume = resumes.owned(id, user)
    if (!name || !industry || !job || !school)
      throw new Refusal('请填写完整信息')
    if (offered.count({ resumeId: resume.id, status: ['submitted', 'published'] }))
      throw new Refusal('这份简历已经提交过申请')
    offered.insert({
      userId: user.id,
      resumeId: resume.id,
      name,
      industry,
      job,
      school,
      lang: resume.lang,
      apply,
      status: 'submitted',
      ...hidden,
    })
  })

  desk.queues.push({
    title: '大牛简历申请',
    choices: ['通过', '不通过'],
    remark: '',
    waiting: (one, first) => offered.find({ status: 'submitted', ...one }, first)
      .map(({ id, name, industry, job, school, resumeId }) => {
        const page = pageOf(resumes.records.get(resumeId))
        return { id, title: name, details: `${industry} · ${job} · ${school}\n${page}` }
      }),
    decide: (id, choice) => choice === '通过' ? published.publish(offered.get(id)!) : offered.update(id, { status: 'refused' }),
  }, {
    title: '展示中的大牛简历',
    choices: ['停止展示'],
    remark: '',
    ifFinal: true,
    ifAnytime: true,
    waiting: (one, first) => offered.find({ status: 'published', ...one }, first)
      .map(({ id, name, userId }) => ({ id, title: name, details: `用户 ${userId} 可随时要求撤回` })),
    decide: id => offered.update(id, { status: 'refused', sample: undefined }),
  })
}
