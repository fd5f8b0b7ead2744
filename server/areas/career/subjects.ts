/*
 * Serves the encyclopedia of majors, industries and jobs to guests, and the subject tests of
 * career plans to their owners. The encyclopedia reads shared tables and renames the common fields
 * of a subject to those that each page expects. A test runs from `startAnswer` through
 * `chooseThisAnswer` and `updateAnswerIndex` to `updateAnswerOver`. Its finished tests can then
 * become goals of the plan. The kinds are numbered 1 for majors, 2 for industries and 3 for jobs
 * throughout.
 */
import type { Area } from '../../api'
import { subjectKinds } from '@domain/career/subjects'
import { publishedStates } from '@domain/questions/bank'
import { industries, industryTree } from '@domain/tables/industries'
import { bookSearch, booksFor, isTestable, mainIndustries, majorTree, subjectNamed, subjectOf } from '../../services/career/library'
import { reportLinks, subjectPage } from '../../services/career/pages'
import { similarSubjectFor } from '../../services/career/questions'
import { searchSubjects } from '../../services/career/search'

/** The encyclopedia of majors, industries and jobs. */
export const careerSubjects: Area = ({ guest }, { bank }) => {
  guest.get('career/majorinfo/getMajorInfoById', ({ query }) => {
    const page = subjectPage(subjectKinds.major, query.majorId)
    // The names of the two levels are taken from `parents` by position, the broader one first.
    const { id, name: majorName, parents: [level1Name, level2Name], sections, videos } = page
    const majorVideoList = videos.map(({ name: linkName, url: linkIntro }) => ({ linkName, linkIntro }))
    return { majorInfo: { id, majorName, level1Name, level2Name, sections, majorVideoList } }
  })
  // The level is 3 for an industry that can be tested and 1 for the others, never 2, because the
  // table has no middle level of its own.
  guest.get('career/careerindustryinfo/queryIndustryIntroByIndustryId', ({ query }) => {
    const industry = subjectPage(subjectKinds.industry, query.id)
    return {
      careerIndustry: {
        id: industry.id,
        industryName: industry.name,
        level: isTestable(industry) ? 3 : 1,
        careerIndustryParentList: industry.parents.map(industryName => ({ industryName })),
        sections: industry.sections,
      },
      careerIndustryVideoList: industry.videos.map(({ name: linkName, url: linkUrl }) => ({ linkName, linkUrl })),
      careerIndustryReportList: reportLinks(industry),
    }
  })
  guest.get('career/newjobthreewiki/queryJobWikiByJobId', ({ query }) => {
    const page = subjectPage(subjectKinds.job, query.id)
    const { id: jobId, name: nameThree, parents: [nameOne, nameTwo], sections, videos } = page
    // At most three published questions about this job, picked by their views.
    const asked = bank.records.find({ jobId, ...publishedStates }, { by: 'views', latestFirst: true, limit: 3 })
    return {
      jobWikiInfo: { jobId, nameThree, nameOne, nameTwo, sections },
      jobWikiVideoList: videos.map(({ name: bookName, url: bookUrl }) => ({ bookName, bookUrl })),
      jobWikiBookList: booksFor(nameOne).map(({ title: bookName, ...book }) =>
        ({ ...book, bookName, bookUrl: bookSearch(bookName, book.author) })),
      jobWikiInterviewList: asked.map(({ id, question }) => ({ id, question })),
    }
  })

  // Returns one level of the tree at a time. A parent without children, or an unknown one, gives
  // an empty list.
  guest.get('career/majorinfo/queryMajorListByParentId', ({ query }) => ({
    majorList: majorTree()
      .filter(({ parentId }) => parentId === query.parentId)
      .map(({ id, name }) => ({ id, majorName: name })),
  }))
  // `industryNum` is the size of the whole `industries` table, not of the list beside it.
  guest.get('career/careerindustryinfo/queryIndustryMainList', () => ({
    careerIndustryList: mainIndustries.map(({ id, name }) => ({ id, industryName: name })),
    industryNum: industries.length,
  }))

  // Clients expect three levels of industries, but the table has two. So the second level repeats each main industry.
  guest.get('career/careerindustryinfo/getIndustryListAll', () => ({
    careerIndustryList: industryTree.map(({ label: industryName, children }) => ({
      industryName,
      careerIndustrySonList: [
        {
          industryName,
          careerIndustryThreeList: children.map(({ value: id, label }) => ({ id, industryName: label })),
        },
      ],
    })),
  }))

  // Here a major carries the names of both its parents, since hits can come from different
  // branches of the tree.
  guest.get('career/majorinfo/queryMajorListByKeyword', ({ query }) => ({
    majorList: searchSubjects(subjectKinds.major, query.keywords)
      .map(({ id, name: majorName, parents: [level1Name, level2Name] }) => ({ id, majorName, level1Name, level2Name })),
  }))
  // The second level repeats the first, as in the full list above. An industry below "X" gets "X"
  // for both levels, and a main industry, having no parent, gets two empty strings.
  guest.get('career/careerindustryinfo/queryIndustryByKeyword', ({ query }) => ({
    careerIndustryList: searchSubjects(subjectKinds.industry, query.keyword)
      .map(({ id, name: industryName, parents: [level1Name = ''] }) => ({ id, industryName, level1Name, level2Name: level1Name })),
  }))
  guest.get('career/majorinfo/checkMajorByName', ({ query }) => {
    const major = subjectNamed(subjectKinds.major, query.majorName)
    // An unknown name is an ordinary answer here, not a refusal: `ifMatchMajor` is false and
    // `majorInfo` is null.
    return { ifMatchMajor: !!major, majorInfo: major ? { id: major.id } : null }
  })
}

/** The subject tests of a career plan. */
export const subjectTests: Area = ({ get, post }, { careerPlans, subjectTests: tests }) => {
  // Looking up the plan first ties the request to this user. Tests refer to their plan by its key,
  // so the search uses the key of the plan that was found.
  get('career/careerquestiontest/queryCareerQuestionTestList', ({ user, query: { careerId, linkType } }) => ({
    careerQuestionMyTestList: careerPlans.tests
      .find({ careerId: careerPlans.get(careerId, user).key, linkType })
      .map(careerPlans.shownTest),
  }))
  // Unlike the list above, this leaves out tests that are still open.
  get('career/careerquestiontest/queryCareerQuestionOverTestList', ({ user, query: { careerId, linkType } }) => ({
    careerQuestionOverTestList:
      careerPlans.finished(careerPlans.get(careerId, user), linkType).map(careerPlans.shownTest),
  }))
  get('career/careerquestiontest/queryCareerQuestionOverTestFromGoal', ({ user, query }) => {
    const plan = careerPlans.get(query.careerId, user)
    // The order of the numbers must match the order of the names on the left, or the lists would
    // be swapped.
    const [majorTestList, industryTestList, jobTestList] = ([1, 2, 3] as const).map(kind =>
      careerPlans.finished(plan, kind).map(careerPlans.shownTest),
    )
    return { majorTestList, industryTestList, jobTestList }
  })
  get('career/careerquestiontest/getCareerQuestionById', ({ user, query }) => ({ careerQuestionTest: careerPlans.shownTest(tests.get(query.id, user)) }))
  // `void` drops what `addMajor` returns, so that the reply carries no data.
  post('career/careerquestiontest/addNewMajor', ({ user, body: { careerId, ...major } }) => void tests.addMajor(careerPlans.get(careerId, user), major))
  post('career/careerquestiontest/editMajorInfo', ({ user, body: { id, ...major } }) => tests.editMajor(tests.get(id, user), major))

  // `linkId` is the subject to be tested here, and `linkType` its kind. In `chooseThisAnswer`,
  // `linkId` is the test instead.
  post('career/careerquestiontest/startAnswer', ({ user, body: { id, careerId, linkType, linkId } }) => {
    const test = tests.start(careerPlans.get(careerId, user), linkType, linkId, id)
    // Questions and options are numbered from 1 within this test: the third question has the id 3.
    // These are not the ids that `recordId` makes for the answers in a report. `chosen` brings
    // back earlier answers when a test is continued.
    return {
      careerQuestionTest: careerPlans.shownTest(test),
      // The correct option is not sent.
      testQuestionList: test.questions.map(({ question, options }, index) => ({
        id: index + 1,
        question,
        options: options.map((text, option) => ({ id: option + 1, text })),
        chosen: test.answers[index],
      })),
      stoodInFor: similarSubjectFor(subjectOf(linkType, linkId)!),
    }
  })
  post(
    'career/careerquestiontestrecords/chooseThisAnswer',
    ({ user, body: { linkId, questionId, userAnswerId } }) => ({
      chooseId: tests.choose(tests.get(linkId, user), questionId, userAnswerId),
    }),
  )
  // Everything in the request apart from the test's id is passed on as the place that was reached.
  post('career/careerquestiontest/updateAnswerIndex', ({ user, body: { id, ...place } }) => tests.saveProgress(tests.get(id, user), place))
  post('career/careerquestiontest/updateAnswerOver', ({ user, body }) => {
    // The request names only the test. The plan comes from the test itself, so a client can't
    // finish a test for a different plan.
    const test = tests.get(body.id, user)
    tests.finish(test, careerPlans.get(test.careerId, user))
  })
}
