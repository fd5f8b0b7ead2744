import type { StoredTest, SuitableCareer, User } from '@domain/records'
import type { Area } from '../../api'
import { campusIndustries } from '@domain/jobs/campus'
import holland from '@domain/personality/content/hollandTypes.json'
import texts from '@domain/personality/content/reportTexts.json'
import pageTexts from '@domain/personality/content/texts.json'
import { letterCounts } from '@domain/personality/scoring'
import { tests as kinds, reportStates, testKinds } from '@domain/personality/tests'
import { industryTree } from '@domain/tables/industries'
import { jobCategories } from '@domain/tables/jobs'
import { lettersOf } from '../../services/personality/personalityTests'
import { interestOf, mbtiTypeOf, pairOf } from '../../services/personality/report'
import { poster, posterStyles } from '../../services/posters'

/** Reports of personality tests, which must be unlocked first. */
export const personalityReports: Area = ({ get, waiting }, { files, personalityTests: tests, printer }) => {
  const reportTexts = (test: StoredTest, user: User) => {
    const personalityTestMbti = tests.report(test, user)
    const { jobs = [], majors = [] } = personalityTestMbti.status === reportStates.done ? test.analyses! : {}
    return { personalityTestMbti, personalityMbtiAiJobList: jobs, personalityMbtiAiMajorList: majors }
  }

  get('app/personality/getMbtiTestInfo', ({ user, query }) => reportTexts(tests.getUnlocked(query.testId, user), user))

  get('app/personality/getMbtiReportInfo', ({ user, query }) => {
    const test = tests.getUnlocked(query.testId, user)
    const { jobs, advice: _, ...type } = mbtiTypeOf(test.result)
    const letter = (id: string) => texts.letters.find(letter => letter.id === id)!
    return {
      personalityTest: tests.shown(test),
      personalityMbtiInfo: type,
      mbtiCharactersList: letterCounts(lettersOf(test)).map(share => ({
        ...share,
        name: letter(share.letter).name,
        text: letter(share.letter).text,
        otherName: letter(share.other).name,
      })),
      personalityMbtiJobList: jobs.map(({ jobName, reason }): SuitableCareer => ({ name: jobName, reason })),
      ...reportTexts(test, user),
    }
  })

  get('app/personality/getSDSReportInfo', ({ user, query }) => {
    const test = tests.getUnlocked(query.testId, user)
    const { name: characterName, jobDesc, majors } = interestOf(test.result[0])
    const { title, text } = pairOf(test.result)
    return {
      personalityTest: tests.shown(test),
      personalityMbtiInfo: { personalityType: test.result[0], characterName },
      mbtiCharactersList: holland.types.map(
        ({ jobDesc: _, majors: __, advice: ___, adviceAtWork: ____, ...type }) => type,
      ),
      personalityMbtiJob: { jobDesc, title, text },
      personalityMbtiJobList: majors.map(({ majorName, reason }): SuitableCareer => ({ name: majorName, reason })),
      ...reportTexts(test, user),
    }
  })

  /** The result as a picture for sharing, with a QR code that opens the test. */
  waiting.get('app/personality/getPersonalityTestPoster/:id', async ({ user, params, site, caller }) => {
    const test = tests.getUnlocked(params.id, user)
    const { intro, lines } = pageTexts.poster[kinds[test.linkId].testType]
    const [mark, title, text]
      = test.linkId === testKinds.mbti
        ? [test.result, mbtiTypeOf(test.result).characterName, mbtiTypeOf(test.result).title]
        : [test.result.slice(0, 3), interestOf(test.result[0]).name, interestOf(test.result[0]).title]
    const line = lines[test.id % lines.length]
    const half = line.indexOf('，') + 1
    const drawn = await printer.drawing(
      poster(
        {
          words: [line.slice(0, half || undefined), half ? line.slice(half) : ''],
          mark,
          title,
          text: `${intro}：${text}`,
          address: `${site}/pages/personality/info?testType=${kinds[test.linkId].testType}`,
          caption: pageTexts.poster.invite,
        },
        test.linkId === testKinds.mbti ? posterStyles.violet : posterStyles.green,
      ),
      caller,
    )
    return { personalityTest: { ...tests.shown(test), sharePosterImg: files.storeTemporary(drawn, `${title}.png`, user).url } }
  })
}

/** Positions, employers and tutors for the job that the user wants. */
export const careerRecommendations: Area = ({ guest }, { campus, positions, tutorMarket }) => {
  const groups = jobCategories.flatMap(({ jobTwoList }) => jobTwoList)
  guest.get('recruitment/companyjobs/queryRecommendJobListFromMbtiReport', ({ user, query: { jobName, jobTwoId } }) => {
    const group = groups.find(({ id }) => id === jobTwoId)?.newJobThreeList.map(({ nameThree }) => nameThree)
    return {
      jobInfoList: positions.recommended(jobName ? [jobName] : group ?? [], user, 4)
        .map(({ keywords, ...job }) => ({ ...job, keywords: keywords.split(',').filter(Boolean) })),
    }
  })
  // Employers that look for this job come first, others in the industry follow.
  guest.get(
    'recruitment/campusrecruitment/queryRecommendCampusFromMbtiReport',
    ({ query: { industryId, jobName } }) => {
      const group = industryTree.find(({ id }) => id === industryId)?.label ?? ''
      const industry = campusIndustries.find(({ groups }) => groups?.includes(group))
      const fitting = jobName ? campus.forJob(jobName) : []
      const others = industry || !jobName ? campus.find({ industryId: industry?.id ?? '' }) : []
      return { campusRecruitmentList: [...new Set([...fitting, ...others])].slice(0, 4).map(id => campus.get(id)) }
    },
  )
  // Only returns tutors who have worked in the wanted job or a similar one. The most similar jobs come first.
  guest.get('tutor/tutorinfo/v2/getPersonalityTutorList', ({ query: { jobName } }) =>
    ({ list: tutorMarket.search({ keyword: jobName }).tutors.slice(0, 4) }))
}
