/*
 * Runs `check`, `withCurrentScore` and `rank` on resumes made through the services of a server
 * that each test creates for itself. Advice is recognised by pieces of its Chinese text, so
 * rewording a rule can break a test or leave a negative one without meaning.
 */
import { expect, it } from 'vitest'
import { createServer } from '../../app'
import { emptySource } from './resumes'

it('advises to write more, however much other data the entries have', () => {
  const { services: { users, resumes, advice } } = createServer()
  // Only names are written here. The ids, order and flags that `create` adds to each entry must
  // not count as content.
  const practice = ['甲公司', '乙公司', '丙公司'].map(companyName => ({ companyName }))
  const { list } = advice.check(
    resumes.create(users.create({}), {
      basic: {},
      sort: [],
      info: { education: [{ schoolName: '甲大学' }], practice, skill: [{ description: '<p>Excel</p>' }] },
    }),
  )
  expect(list.flatMap(row => row.checkAdviceList).map(one => one.advice)).toContain('内容偏少，把做过的事写具体')
})

it('updates the score after a change', () => {
  const { services: { users, resumes, advice } } = createServer()
  const resume = resumes.create(users.create({}), emptySource(0))
  const before = advice.withCurrentScore(resume)
  resumes.entries.insert({
    resumeId: resume.id,
    section: 'practice',
    companyName: '甲公司',
    jobName: '护士',
    startTime: '2020-01',
    ifNow: 1,
    description: '<p>每班给12位病人换药，三年没有出过差错</p>',
    sort: 1,
    delFlag: 1,
  } as any)
  // `withCurrentScore` returns the stored score if the last check is later than `gmtModify`. An
  // equal time leads to a new check, so no pause is needed here.
  resumes.touch(resume.id)
  expect(advice.withCurrentScore(resumes.records.get(resume.id)!).ranking).toBeGreaterThan(before.ranking)
})

it('doesn\'t ask for grades after years of work', () => {
  const { services: { users, resumes, advice } } = createServer()
  const said = (practice: object[]) => {
    const education = [{ schoolName: '甲大学', specialtyName: '历史学', startTime: '2002-09', endTime: '2006-06' }]
    const resume = resumes.create(users.create({}), { ...emptySource(0), info: { education, practice } })
    return JSON.stringify(advice.check(resume).list)
  }
  expect(said([{ companyName: '乙公司', jobName: '吊车司机', startTime: '2012-03', ifNow: 1 }])).not.toContain('奖学金')
  // With the same education but only a short internship, the word does appear. This keeps the
  // negative case above from passing merely because the wording changed.
  expect(said([{ companyName: '乙公司', jobName: '实习生', startTime: '2006-07', endTime: '2006-08' }])).toContain('奖学金')
})

it('a research paper needs only its title, which must be in the language of the resume', () => {
  const { services: { users, resumes, advice } } = createServer()
  const asked = (researchName: string, lang: 0 | 1 = 0) => {
    const sort = [{ resumeModule: 'research', customModuleName: '科研经历', delFlag: 1 }] as const
    const info = { research: [{ researchName }] }
    const resume = resumes.create(users.create({}), { basic: {}, sort: [...sort], info }, { lang })
    return JSON.stringify(advice.check(resume).list).includes(`“${researchName}”`)
  }
  const paper = '《明代驿传制度新探》'
  expect([asked(paper), asked(paper, 1), asked('明代驿站文书整理')]).toEqual([false, true, true])
})

it('compares a score with the best one of each other user', () => {
  const { services: { users, resumes, advice } } = createServer()
  const [me, ...others] = ['13800000000', '13800000001', '13800000002'].map(tel => users.create({ tel }))
  // `ranking` is stored directly, without a check, so the numbers below are exact.
  const add = (user: { id: number }, ranking: number, delFlag: 0 | 1 = 1) =>
    resumes.create(user, { basic: {}, sort: [], info: {} }, { ranking, delFlag })
  add(me, 10)
  // The sample student, whom every new server has, is counted as well.
  const { allPersonNum, nowPersonNum } = advice.rank(60, me)
  add(others[0], 20)
  add(others[0], 70)
  add(others[1], 50)
  add(others[1], 90, 0)
  // The first user's best score is 70, not below 60. The second's is 50, as the deleted 90 is
  // ignored. That makes two more people, one of them lower; the 10 of `me` never counts.
  expect(advice.rank(60, me)).toEqual({ allPersonNum: allPersonNum + 2, nowPersonNum: nowPersonNum + 1 })
})
