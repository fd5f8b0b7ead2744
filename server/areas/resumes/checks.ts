import type { User } from '@domain/records'
import type { Advice } from '@domain/resumes/advice'
import type { Area } from '../../api'

/** What to read about an advice, by a word of it. */
const helpful: [about: RegExp, title: string][] = [
  [/至少写一段|只有一段经历/, '没有实习，校园经历怎么写才不空？'],
  [/描述太短|用数字说明|写下你做了什么|内容偏少/, '投了六十份简历没有回音，我只改了这三处'],
  [/目标岗位|与岗位无关/, '动手改简历以前，先把岗位读三遍'],
]

/** The check of a resume by rules, whole or in parts. */
export const checks: Area = ({ get }, { advice, articles, resumes }) => {
  function withArticle(one: Advice): Advice {
    const [, title] = helpful.find(([about]) => about.test(one.advice)) ?? []
    const article = title && articles.records.first({ title, status: 1 })
    return article ? { ...one, articleTitle: article.title, jumpUrl: `article/${article.id}` } : one
  }

  /** Anew each time it is asked for. Only members see all of it. */
  function check(id: unknown, user: User) {
    const { list, ...counts } = advice.check(resumes.owned(id, user))
    const seen = user.ifMember ? list : list.slice(0, 4)
    return { ...counts, list: seen.map(row => ({ ...row, checkAdviceList: row.checkAdviceList.map(withArticle) })) }
  }

  get('app/resume/cvaicheckadvicemodule/queryCheckAdviceByModule/:id', ({ user, params }) => {
    const checked = check(params.id, user)
    return { ...checked, cvScorePersonNum: advice.rank(100 - checked.fraction, user) }
  })
  get('app/resume/cvaicheckadvice/getCheckAdviceByResumeId/:id', ({ user, params }) => ({
    list: check(params.id, user).list.flatMap(row => row.checkAdviceList),
  }))
  get('app/resume/cvaicheckadvice/aiCheck/:id/:kind', ({ user, params }) => void check(params.id, user))
  get('app/resume/cvscorepersonnum/getCvScoreRank/:score', ({ user, params }) => ({ cvScorePersonNum: advice.rank(Number(params.score) || 0, user) }))
}
