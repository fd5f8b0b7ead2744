/*
 * Takes an interview question from its first text to the decision of the staff. The first call
 * stores the text and returns an id, later calls add company, job and topics under that id, and
 * the last one marks the question as submitted. All steps share one record in `bank.records`,
 * whose `status` and `auditStatus` decide whether it may still change. The queue at the end shows
 * submitted questions to the staff and tells the owner the result.
 */
import type { User } from '@domain/records'
import type { Area } from '../../api'
import { characterCount } from '@domain/excerpts'
import { bankQuestionStates, maxQuestionLength, maxTopics } from '@domain/questions/bank'
import { Refusal, removeOwn, requireOwn } from '../../refusals'
import { jobIds, newQuestion } from '../../services/questions/builtInQuestions'
import { isRevised } from '../../services/textIndex'

/** Questions that users add to the bank. The staff review each of them. */
export const publishing: Area = ({ get, post }, services) => {
  const { answerers, bank, desk, positions, messages, profiles, topics } = services
  // Both later steps fetch the question here before they write, so a foreign or reviewed question
  // is refused before anything changes.
  const draftOf = (id: unknown, user: User) => {
    const question = requireOwn(bank.records.get(id), user)
    // A submitted question can still be changed until the staff have reviewed it: if its response was lost, the client
    // submits it again.
    if (question.auditStatus)
      throw new Refusal('这道面试题已经审核，不能再修改')
    return question
  }

  post('app/project/interviewinfo/publishInterviewNext', ({ user, body }) => {
    const question = body.question
    if (!question)
      throw new Refusal('请输入面试问题')
    if (characterCount(question) > maxQuestionLength)
      throw new Refusal(`面试问题最多${maxQuestionLength}字`)
    const written = { question, questionDesc: body.questionDesc }
    const draft = bank.records.get(body.id)
    // A missing, foreign or reviewed question isn't refused here. It makes this false, and the
    // text is then stored as a new question.
    const isOwn = draft?.userId === user.id && !draft.auditStatus
    // If a client missed the response to its submission, it sends its next question with the id of the submitted one.
    // The submitted question must not be replaced.
    const isSame = isOwn && (draft.status !== bankQuestionStates.submitted || isRevised(question, draft.question))
    // The returned id can differ from the one that was sent, so the client has to continue with
    // this one. An update only writes the two texts, so a submitted question stays submitted.
    return {
      id: (isSame
        ? bank.records.update(draft.id, written)
        : bank.records.insert({ ...newQuestion, ...written, userId: user.id })
      ).id,
    }
  })

  get('app/project/interviewinfo/getInterviewById', ({ user, query }) => {
    const interviewInfo = requireOwn(bank.records.get(query.id), user)
    return { interviewInfo, interviewInfoTagsList: interviewInfo.topics.map(tagName => ({ tagName })) }
  })

  // Clients only send the company's full name, which the user may have typed. `companyId` is 0 if it is unknown.
  post('app/project/interviewinfo/update', ({ user, body }) => {
    const { id } = draftOf(body.id, user)
    if (body.companyName !== undefined) {
      const { companyName } = body
      // Name and id are written together, so that the id of an earlier company can't remain beside
      // a new name.
      bank.records.update(id, { companyName, companyId: positions.companies.first({ companyName })?.id ?? 0 })
    }
    if (body.jobName !== undefined) {
      const { jobName } = body
      bank.records.update(id, { jobName, ...jobIds(jobName) })
    }
  })

  post('app/project/interviewinfo/publishInterview', ({ user, body }) => {
    const { id } = draftOf(body.id, user)
    if (!profiles.isComplete(user))
      throw new Refusal('请先完善社区身份')
    // The queue below searches for exactly this status with `auditStatus` 0. Submitting twice just
    // writes the same state again, since `draftOf` has already refused reviewed questions.
    bank.records.update(id, {
      topics: topics.chosen(body.tagList, maxTopics),
      status: bankQuestionStates.submitted,
      auditStatus: 0,
    })
  })

  get('app/project/interviewinfo/getInterviewAndRecommendByInterviewId', ({ user, query }) => {
    const question = bank.get(query.interviewId, user)
    return { interviewInfo: bank.shown(question, user), recommendList: answerers.suggest(question, user).slice(0, 5) }
  })

  // Questions in any other state are left out of the user's list.
  const sentIn = [bankQuestionStates.rejected, bankQuestionStates.submitted]
  get('app/project/interviewinfo/queryMyPublishInterviewByPage', ({ user, query }) => ({
    list: bank.records.page({ userId: user.id, status: sentIn }, query, {
      show: question => bank.shown(question, user),
    }),
  }))
  get('app/project/interviewinfo/deleteInterview/:id', ({ user, params }) => removeOwn(bank.records.get(params.id), user, question => bank.remove(question)))

  desk.queues.push({
    title: '面试题',
    choices: ['通过', '退回'],
    // Empty details are dropped before joining, so a question without company or topics leaves no
    // blank lines.
    waiting: (byId, limit) =>
      bank.records
        .find({ status: bankQuestionStates.submitted, auditStatus: 0, ...byId }, limit)
        .map(({ id, question, questionDesc, companyName, jobName, topics }) => ({
          id,
          title: question,
          details: [questionDesc, companyName, jobName, topics.join('、')].filter(Boolean).join('\n'),
        })),
    decide(id, choice, remark) {
      const passed = choice === '通过'
      // A remark only counts for a rejection. The decision comes before the message, so the owner
      // isn't notified if it fails.
      const { userId, question } = bank.decide(id, passed ? undefined : remark)
      messages.notify(
        userId,
        `面试题${passed ? '' : '未'}通过审核`,
        `“${question}”${passed ? '已发布到面试题库' : `未能发布${remark && `：${remark}`}`}`,
        passed ? `/pages/interview/interviewInfo?interviewId=${id}` : '/pages/interview/myInterview?createType=1',
      )
    },
  })
}
