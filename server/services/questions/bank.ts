import type { Interview, InterviewCompany, InterviewInfo, InterviewInfoCollect, User } from '@domain/records'
import type { Provides, Services } from '..'
import type { Mark } from '../community/marks'
import { bankAnswerStates, bankQuestionStates, isPublic, publishedStates } from '@domain/questions/bank'
import { industryTree, mainIndustry } from '@domain/tables/industries'
import { jobs } from '@domain/tables/jobs'
import { groupBy } from '@domain/tables/rows'
import { Refusal } from '../../refusals'
import { Marks } from '../community/marks'
import { stepsFrom } from '../jobs/match'
import { workIn } from '../jobs/search'
import { isJobName } from '../professions/jobsMeant'
import { shareOf, TextIndex } from '../textIndex'
import { newQuestion } from './builtInQuestions'

declare module '../../store' {
  interface Kinds { interviewFollow: Mark }
}

declare module '..' {
  interface Services { bank: Bank }
}

export const provides: Provides = {
  bank: services => new Bank(services),
}

/** Shown instead of a question that was taken down, to users who have answered it. */
export const removedQuestion = '这道面试题已下架'

/** Words at the end of a search text that say nothing about the question. */
const searchSuffix = /(?:常见|高频|经典)?(?:结构化)?(?:(?:面试|笔试|考试)(?:真题|问题|题目|题库|题|经验|(?:一般|都)?会?[问考]什么)?|真题|题库|结构化)$/

/** Topics of questions that suit every job, and the words with which users search for them. */
const topicsByWords: [words: RegExp, topics: string[]][] = [
  [/离职|跳槽|换工作|辞职|裸辞|被裁|裁员/, ['离开上一家', '求职动机']],
  [/职业规划(?!师)|[三五]年(?!级).*(?:规划|计划|打算)/, ['三到五年', '职业规划']],
  [/优缺点|优点|缺点|优势|劣势|性格/, ['优点与不足']],
  [/无领导|群面/, ['小组讨论']],
  [/反问/, ['反问与收尾']],
  [/英[语文](?:面试|(?:自我)?介绍)/, ['英文面试']],
  [/^(?!.*(?:升[初高]|考研|复试|保研|强基|综评|综合评价|自招)).*(?:爱好|特长(?!生)|介绍.*自己)/, ['自我介绍']],
  [/考研|复试|保研/, ['研究生面试']],
  [/强基|综评|综合评价|自招/, ['大学自主招生']],
  [/薪资|工资|薪水|谈薪|待遇(?!到)|五险一金/, ['薪资与入职']],
  [/到岗|入职|来上班/, ['可以到岗', '薪资与入职']],
  // Not if a job stands before these words: 保安夜班 is a search for the job 保安.
  [/(?:^|[上受要能待和应值意以期])[夜倒轮]班|996|[单双]休|大小周/, ['接受加班']],
  [/出差|外派/, ['接受出差', '薪资与入职']],
  [/offer/i, ['录用通知', '求职动机']],
  [/对(?:公司|岗位).*[了理]解/, ['对我们公司了解', '求职动机']],
  [/团队|协作|沟通|分歧|意见不|人际|(?:同事|领导|上下级).*(?:关系|相处|配合)|(?<!邻里|群众|医患)(?:矛盾|冲突)/, ['合作与冲突']],
  [/[转换]行|[跨转]专业|不对口/, ['不对口', '求职动机']],
  [/空窗|空白|待业|重[返回]职场|宝妈|全职[妈爸太主在]/, ['时间是空白', '特殊情况']],
  [/学历低|[二三]本(?!书)|双非|非全日制|自考/, ['学历高一些', '特殊情况']],
  [/成绩差|挂科/, ['成绩不太好', '特殊情况']],
  [/第一份工作|[没无]有?(?:相关|工作|上班|实习|经验)/, ['特殊情况']],
  [/抗压|紧张|挫折|失误|犯错|困难|挑战/, ['失败与压力']],
  [/成功经历|成就/, ['有成就感', '做过的事']],
  [/(?:学习|领导|组织|执行)能?力|时间管理|学生会|社团|(?:项目|工作|实习)经历|做过的项目/, ['做过的事']],
  [/^(?:专科生?|退[伍役](?:军人)?|[国央外民]企|[校社]招|[初一二三终]面)(?:面试.*)?$/, ['自我介绍', '求职动机', '特殊情况']],
  // Not if a job follows: 实习护士 is a search for the job 护士.
  [/^(?:(?:应届|毕业|实习|高中|中专|大专|大学|本科)生?)+(?:(?:面试|常见|求职|找工作|自我介绍|怎么|一般).*)?$/, ['自我介绍', '求职动机', '特殊情况']],
]

/** If the user types a whole question, the words around its subject: 你怎么看待加班 is about 加班. */
const aroundSubject = /[请您的最吗呢过？]|如果|面试官?|说说|谈谈|讲讲|介绍|一下|自己|别人|平时|觉得|为什么|你[们会能有是对还]*|我们|(?:怎么|如何)(?:看待?|处理|面对|办|样)?|有?什么(?:样的?|时候)?|哪些|能不能|能?接受|看法/g

/** Removes words such as 面试题 from the end of a search text: 护士面试题 becomes 护士. */
export const withoutSearchSuffix = (typed: string) => typed.replace(searchSuffix, '').trim()

const indexedText = ({ question, companyName, jobName, topics }: InterviewInfo) => [question, companyName, jobName, ...topics].join(' ')

/** The question bank: interview questions, and the exam sets of companies. */
export class Bank {
  readonly followed: Marks
  private texts: TextIndex

  constructor(private services: Pick<Services, 'interviewRecords' | 'interviewReplies' | 'positions' | 'store'>) {
    const { store } = services
    this.followed = new Marks(store, 'interviewFollow')
    this.texts = new TextIndex(store, 'questionText')
  }

  get records() {
    return this.services.interviewRecords.questions
  }

  get sets() {
    return this.services.interviewRecords.sets
  }

  /** A public question, or one of the user's own. */
  findReadable(id: unknown, user?: { id: number }) {
    const question = this.records.get(id)
    const isOpen = question && isPublic(question)
    return isOpen || question?.userId === user?.id ? question : undefined
  }

  get(id: unknown, user?: { id: number }): InterviewInfo {
    const question = this.findReadable(id, user)
    if (!question)
      throw new Refusal('面试题不存在或已删除', 404)
    return question
  }

  /** Like `get`, but returns a placeholder for a deleted or rejected question that the user has answered. */
  getOrPlaceholder(id: unknown, user?: { id: number }): InterviewInfo {
    const question = this.records.get(id)
    const isGone = !question || (question.status === bankQuestionStates.rejected && question.userId !== user?.id)
    if (!isGone || !user || !this.services.interviewReplies.of(user, Number(id)))
      return this.get(id, user)
    const { rejectionReason = '提问者已删除' } = question ?? {}
    const stored = { id: Number(id), gmtCreate: '', gmtModify: '' }
    const status = bankQuestionStates.rejected
    return { ...newQuestion, ...stored, question: removedQuestion, status, rejectionReason }
  }

  latest({ industryId, companyName }: Record<string, any>, paging: Record<string, any>, user?: User) {
    const where = {
      ...publishedStates,
      ...(Number(industryId) && { jobOneId: Number(industryId) }),
      ...(companyName && { companyName }),
    }
    return this.records.page(where, paging, { show: question => this.shown(question, user) })
  }

  /** The number of public questions. */
  count() {
    return this.records.count(publishedStates)
  }

  shown(question: InterviewInfo, user?: User): Interview {
    const company = question.companyId ? this.services.positions.companies.get(question.companyId) : undefined
    const [replyFriendNum, replySkillsNum] = ([1, 2] as const).map(type =>
      this.services.interviewReplies.count(question.id, type),
    )
    return {
      ...question,
      companyNickName: company?.companyNickName ?? '',
      companyLogo: company?.companyLogo ?? '',
      replyFriendNum,
      replySkillsNum,
      replyNum: replyFriendNum + replySkillsNum,
      followNum: this.followed.count(question.id),
      ifFollow: this.followed.has(user, question.id),
    }
  }

  countView(id: unknown) {
    const question = this.records.get(id)
    if (question)
      this.records.updateQuietly(question, { views: question.views + 1 })
  }

  // Search

  /**
   * Finds questions for a job that the search text names, and questions that contain all its words. If there are few,
   * similar questions are added. For a text such as 你怎么看待加班, questions about its subject 加班 are added.
   */
  search(typed: string, limit = 50) {
    this.indexAll()
    const text = withoutSearchSuffix(typed)
    if (!text)
      return this.records.find(publishedStates, { latestFirst: true, limit: typed.trim() ? limit : 0 })
    const topics = topicsByWords.find(([words]) => words.test(typed))?.[1] ?? []
    const found = new Map<number, InterviewInfo>()
    const add = (questions: InterviewInfo[]) => questions.forEach(question => found.set(question.id, question))
    add(topics.flatMap(topic => this.loadPublic(this.texts.latest(topic, limit))))
    const work = workIn(text)
    if (isJobName(work))
      add(this.forWork(work, 0, limit))
    add(this.loadPublic(this.texts.latest(text, limit)))
    if (found.size < 5)
      add(this.similar(text, 20).filter(question => shareOf(text, indexedText(question)) > 0.5))
    if (found.size < 5 && isJobName(work))
      add(this.forWork(work, 1, limit))
    // The search text may contain the name of a job, as 教师资格证 does.
    if (!found.size && !/\s/.test(text))
      add(this.forWork(text, 0, limit))
    // The search text may name people whom a job deals with, as 家长投诉 does.
    const [served] = /病人|家属|家长|顾客|客人/.exec(text) ?? []
    if (!found.size && served)
      add(this.loadPublic(this.texts.latest(served, limit)))
    // The user may have typed a whole question, such as 你怎么看待加班. Such questions are mostly about the applicant, so only
    // questions that suit every job are added.
    const subject = text.replace(aroundSubject, ' ').trim()
    if (found.size < 5 && subject && subject !== text) {
      const forEveryJob = ({ jobName }: InterviewInfo) => !jobName
      add(this.search(subject, limit).filter(forEveryJob))
      if (!found.size)
        add(this.similar(subject, 100).filter(forEveryJob).slice(0, 5))
    }
    // The search text may name a field of study: 历史专业.
    const [, studies] = /^(.{2,}?)(?:专业|系)$/.exec(text) ?? []
    if (!found.size && studies)
      add(this.search(studies, limit))
    return [...found.values()].slice(0, limit)
  }

  /** Questions for the named job (0 `steps` away), or for similar jobs (1 step away). */
  private forWork(work: string, steps: number, limit: number) {
    const from = stepsFrom([work])
    const jobId = jobs.filter(({ nameThree }) => from(nameThree) === steps).map(({ id }) => id)
    return jobId.length ? this.records.find({ ...publishedStates, jobId }, { latestFirst: true, limit }) : []
  }

  /** Questions with similar words. */
  similar(text: string, limit = 10) {
    this.indexAll()
    return this.loadPublic(this.texts.similar(text, limit))
  }

  /** Loads the questions with these ids that are public, in the same order. */
  private loadPublic(ids: number[]) {
    const found = new Map((ids.length ? this.records.find({ id: ids }) : []).map(question => [question.id, question]))
    return ids
      .map(id => found.get(id))
      .filter(question => question && isPublic(question)) as InterviewInfo[]
  }

  /** Indexes questions that were added since the last search. */
  private indexAll() {
    this.services.interviewRecords.fill()
    this.services.store.transaction(() => {
      for (let hasMore = true; hasMore;) {
        const added = this.services.store
          .prepared('select id, data from "interviewInfo" where id > ? order by id limit 5000')
          .all(this.texts.lastId()) as { id: number, data: string }[]
        added.forEach(({ id, data }) => this.texts.put(id, indexedText(JSON.parse(data))))
        hasMore = added.length === 5000
      }
    })
  }

  // Writing

  /** Publishes a question that the staff have reviewed, or rejects it if there is a `reason`. */
  decide(id: number, reason?: string) {
    const question = this.records.updateQuietly(this.records.get(id)!, {
      auditStatus: 1,
      status: reason === undefined ? bankQuestionStates.submitted : bankQuestionStates.rejected,
      rejectionReason: reason ?? '',
    })
    if (!question.status)
      this.services.interviewReplies.makePrivate(id)
    this.indexAll()
    this.texts.put(question.id, indexedText(question))
    return question
  }

  /**
   * Deletes a question, unless it is public and others have answered it. Other users keep their rejected answers to it.
   */
  remove(question: InterviewInfo) {
    const replies = this.services.interviewReplies.records.find({ questionId: question.id })
    const others = replies.filter(({ userId }) => ![0, question.userId].includes(userId))
    if (question.status && others.some(({ status }) => status !== bankAnswerStates.rejected))
      throw new Refusal('问题已有作答，无法删除!')
    replies.filter(reply => !others.includes(reply)).forEach(reply => this.services.interviewReplies.remove(reply))
    this.services.interviewReplies.makePrivate(question.id)
    this.records.remove({ id: question.id })
    this.followed.forget(question.id)
    this.texts.remove(question.id)
  }

  /**
   * Deletes the questions of a closed account that aren't public. It doesn't use `this.records`, which would first add
   * all built-in questions.
   */
  erase({ id: userId }: { id: number }) {
    const status = [bankQuestionStates.rejected, bankQuestionStates.private]
    this.services.store.records('interviewInfo').find({ userId, status }).forEach(question => this.remove(question))
  }

  // Exam sets

  /** Companies with exam sets; `industryId` is one of the main industries. */
  companiesWithSets(industryId?: unknown): InterviewCompany[] {
    const industry = industryTree.find(({ id }) => id === Number(industryId))?.label
    const sets = groupBy(this.sets.find(), 'companyId')
    return sets.flatMap(([companyId, companySets]) => {
      const { companyName, companyNickName, companyLogo, industryName } = this.services.positions.company(companyId)
      if (industry && mainIndustry(industryName) !== industry)
        return []
      const sum = (field: 'questionNum' | 'views') => companySets.reduce((total, set) => total + set[field], 0)
      return {
        companyId,
        companyName,
        companyNickName,
        companyLogo,
        questionNum: sum('questionNum'),
        views: sum('views'),
        jobNum: companySets.length,
      }
    })
  }

  questionsOf(set: InterviewInfoCollect) {
    return this.records.find({ collectId: set.id }, { by: 'sort' })
  }
}
