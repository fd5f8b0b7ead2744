/*
 * Serves the results of the rule-based check of a resume, and the rank that belongs to a score.
 * The endpoints that take a resume id share `check`, which verifies the owner, shortens the list
 * for users without membership and adds a matching article to each suggestion.
 */
import type { User } from '@domain/records'
import type { Advice } from '@domain/resumes/advice'
import type { Area } from '../../api'
import { articleStates } from '@domain/community/states'

/** Titles of helpful articles. Each is recommended with all suggestions that match its pattern. */
const articleTitles: [pattern: RegExp, title: string][] = [
  [/至少写一段|只有一段经历/, '没有实习，校园经历怎么写才不空？'],
  [/描述太短|用数字说明|写下你做了什么|内容偏少/, '投了六十份简历没有回音，我只改了这三处'],
  [/目标岗位|与岗位无关/, '动手改简历以前，先把岗位读三遍'],
]

/** Checks resumes by rules, whole or in parts. */
export const checks: Area = ({ get }, { advice, articles, resumes }) => {
  function withArticle(item: Advice): Advice {
    // The first matching pattern wins. Without a match `title` is undefined, no article is
    // searched, and the suggestion stays as it is.
    const [, title] = articleTitles.find(([pattern]) => pattern.test(item.advice)) ?? []
    const article = title && articles.records.first({ title, status: articleStates.published })
    return article ? { ...item, articleTitle: article.title, jumpUrl: `article/${article.id}` } : item
  }

  /** Checks the resume again each time. Only members see the whole result. */
  function check(id: unknown, user: User) {
    // The counts are split off before the list is cut, so they still describe the whole check.
    const { list, ...counts } = advice.check(resumes.owned(id, user))
    const visible = user.ifMember ? list : list.slice(0, 4)
    return { ...counts, list: visible.map(row => ({ ...row, checkAdviceList: row.checkAdviceList.map(withArticle) })) }
  }

  get('app/resume/cvaicheckadvicemodule/queryCheckAdviceByModule/:id', ({ user, params }) => {
    const checked = check(params.id, user)
    // The rank is asked for the remainder from 100: a `fraction` of 30 is ranked as 70.
    return { ...checked, cvScorePersonNum: advice.rank(100 - checked.fraction, user) }
  })
  get('app/resume/cvaicheckadvice/getCheckAdviceByResumeId/:id', ({ user, params }) => ({
    list: check(params.id, user).list.flatMap(row => row.checkAdviceList),
  }))
  // Returns nothing, but a resume that `owned` refuses still fails here.
  get('app/resume/cvaicheckadvice/aiCheck/:id/:kind', ({ user, params }) => void check(params.id, user))
  get('app/resume/cvscorepersonnum/getCvScoreRank/:score', ({ user, params }) => ({ cvScorePersonNum: advice.rank(Number(params.score) || 0, user) }))
}
