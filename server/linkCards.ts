import type { JobTrainingCamp, VeltoProjectInfo } from '@domain/records'
import type { Services } from './services'
import { homepageTitle } from '@domain/community/linkTexts'
import { formatDate } from '@domain/dates'
import { shortened } from '@domain/excerpts'
import { offerTitle, sharedCalendar } from '@domain/jobs/campus'
import { positionLine } from '@domain/jobs/positions'
import { invitationTo, tests } from '@domain/personality/tests'
import { isProject, kindOf } from '@domain/projects/kinds'
import { programmes } from '@domain/projects/programmes'
import { ambassadorInvitation, invitation, reminder } from '@domain/promotion/invitation'
import { mockInterviewCard, predictionCard, questionPicture, questionText } from '@domain/questions/invitations'
import { titleOf } from '@domain/resumes/fileName'
import { resumePicture, templateText } from '@domain/resumes/linkTexts'
import { escapeHtml, plainText } from '@domain/richText'
import { drawable, thumbnailOf } from '@domain/thumbnail'
import { recommended } from '@domain/tutors/application'
import { Refusal } from './refusals'
import { shownName } from './services/people/names'
import { sharedResume } from './services/resumes/shared'

/** What stands beside a link: `picture` is a path below `FILE_URL`; without one it is the app's own sign. */
interface Card { title: string, text: string, picture?: string }
type Find = (services: Services, asked: URLSearchParams, site: string) => Card | undefined

const gift = (usual: number): Find => ({ giftActivities }, asked) => {
  const { shareTitle, shareContent, shareImg } = giftActivities.shown(giftActivities.get(asked.get('id') ?? usual))
  return { title: shareTitle, text: shareContent, picture: shareImg }
}

const position: Find = ({ jobs }, asked) => {
  const job = jobs.get(asked.get('jobId'))
  return { title: job.jobName, text: positionLine(job), picture: job.companyLogo || job.shareCoverImg }
}

const company: Find = ({ campus, jobs }, asked) => {
  const recruitment = asked.get('campusId') ? campus.get(asked.get('campusId')) : undefined
  const { id, companyName, companyIntroduction, companyLogo } = jobs.company(recruitment?.companyId ?? asked.get('companyId'))
  return {
    title: recruitment?.campusTitle ?? companyName,
    text: plainText(companyIntroduction),
    picture: companyLogo || thumbnailOf(`company/${id}`),
  }
}

const course: Find = ({ courses }, asked) => {
  const { courseName, subtitle = '', courseCoverImg } = courses.get(asked.get('courseId'))
  return { title: courseName, text: subtitle, picture: courseCoverImg }
}

const resume: Find = ({ resumes }, asked, site) => {
  const shared = sharedResume(resumes, asked.get('cvId') ?? '')
  return { title: titleOf(shared, resumes.basic(shared.id)), text: `来自Velto简历${new URL(site).hostname}`, picture: resumePicture }
}

const template: Find = ({ catalogue }, asked, site) => {
  const { name, jobName, ifStyle, shareCoverImg } = catalogue.card(catalogue.get(asked.get('id') ?? asked.get('tmplId')), undefined)
  return { title: name, text: templateText(ifStyle === 2 ? name.replace('简历模板', '') : jobName, site), picture: shareCoverImg }
}

const tutor: Find = ({ tutors }, asked) => {
  const found = tutors.get(asked.get('tutorId'))
  return found && { ...recommended(found), picture: thumbnailOf(`tutor/${found.id}`) }
}

const cardOf = ({ details, projectCoverImg, projectName }: JobTrainingCamp | VeltoProjectInfo) =>
  ({ title: projectName, text: details?.introduction ?? '', picture: projectCoverImg })
/** A project, or else a camp, as on its page. */
const offer: Find = ({ camps, projects }, asked) => {
  const kind = kindOf(asked.get('projectType') ?? '')
  return cardOf((kind && isProject(kind) ? projects : camps).get(asked.get('projectId')))
}
const programme = (name: keyof typeof programmes): Find => ({ projects }) =>
  cardOf(projects.get(programmes[name].projectId))

const article: Find = ({ articles }, asked) => {
  const { title, summary, coverPic } = articles.published(asked.get('id'))
  return { title, text: summary, picture: coverPic }
}

const question: Find = ({ questions }, asked) => {
  const { question: title, questionDesc } = questions.open(asked.get('questionId'))
  return { title, text: shortened(questionDesc, 30) }
}

const answer: Find = ({ questions }, asked) => {
  const found = questions.published(asked.get('replyId'))
  return { title: questions.of(found).question, text: shortened(plainText(found.replyInfo), 30) }
}

const member: Find = ({ profiles }, asked) => {
  const profile = profiles.shown(Number(asked.get('userId')))
  return profile && profile.ifLogOff !== -2
    ? { title: homepageTitle(profile.name || 'Velto用户'), text: profile.introduction, picture: profile.headImg }
    : undefined
}

const interviewQuestion: Find = ({ bank }, asked) => {
  const { question: title, questionDesc, companyName } = bank.get(asked.get('interviewId'))
  return { title, text: shortened(plainText(questionDesc), 30) || questionText(companyName), picture: questionPicture }
}

const questionSet: Find = ({ bank }, asked) => {
  const set = bank.sets.get(asked.get('collectId'))
  return set && { title: set.question, text: questionText(set.companyName), picture: questionPicture }
}

const test: Find = (_, asked) => {
  const found = Object.values(tests).find(({ testType }) => testType === asked.get('testType'))
  return found && { title: invitationTo(found), text: '', picture: questionPicture }
}

const offerWon: Find = ({ store }, asked) => {
  const found = store.records('offerInfo').get(asked.get('offerId'))
  return found && { title: offerTitle(found), text: '' }
}

/** Nobody reads of a gift, or who gives it, where there is none any more. */
const ambassador: Find = ({ promotedGifts, users }, asked) => {
  const userId = asked.get('userId') ?? ''
  promotedGifts.get({ userId, memberId: '15', from: 'xyds' })
  return ambassadorInvitation(shownName(users.by({ userDesId: userId })!))
}

const resumesWanted: Find = ({ resumeLinks }, asked) => {
  const { title, description } = resumeLinks.get(asked.get('linkId'))
  return { title, text: description, picture: 'share/resumes.svg' }
}

const cards: Record<string, Find> = {
  '/pages/member-benefits/receiveMember': gift(1),
  '/pages/member-benefits/receiveMemberNew': gift(1),
  '/pages/member-benefits/receiveCoupons': gift(2),
  '/pages/school-friend/shareFriend': () => invitation,
  '/pages/user/inviteRegister': () => invitation,
  '/pages/cv/shareCv': resume,
  '/pages/packageA/mall/tmplMallDetail': template,
  '/pages/packageA/mall/tmplMallDetailById': template,
  '/pages/packageA/mall/universityTmplDetail': template,
  '/pages/recruitment/positionDetail': position,
  '/pages/recruitment/positionDetailShare': position,
  '/pages/interview/aiIndex': () => predictionCard,
  '/pages/mockInterview/index': () => mockInterviewCard,
  '/pages/recruitment/company': company,
  '/pages/recruitment/companyDetail': company,
  '/pages/recruitment/campusInfo': company,
  '/pages/course/index': course,
  '/pages/tutor/tutorDetails': tutor,
  '/pages/mentor-tutor/tutorDetails': tutor,
  '/pages/mentor-tutor/tutorDetailsShare': tutor,
  '/pages/project/index': offer,
  '/pages/project/operate': programme('operate'),
  '/pages/project/sh_investment': programme('programmeA'),
  '/pages/project/sh_security': programme('programmeB'),
  '/pages/project/hk_project': programme('programmeC'),
  '/pages/project/hk_asset': programme('programmeD'),
  '/pages/pro-sch/details': article,
  '/pages/pro-sch/detailsShare': article,
  '/pages/community/articleInfo': article,
  '/pages/community/articleInfoShare': article,
  '/pages/community/questionInfo': question,
  '/pages/community/questionInfoShare': question,
  '/pages/community/answerInfo': answer,
  '/pages/community/answerInfoShare': answer,
  '/pages/community/homepage': member,
  '/pages/interview/interviewInfo': interviewQuestion,
  '/pages/interview/interviewInfoShare': interviewQuestion,
  '/pages/interview/interviewInfoCollect': questionSet,
  '/pages/interview/interviewInfoCollectShare': questionSet,
  '/pages/personality/info': test,
  '/pages/recruitment/campus': ({ store }) => sharedCalendar(formatDate(store.now())),
  '/pages/recruitment/offer': offerWon,
  '/pages/school-friend/shareFriendAmbassador': ambassador,
  '/pages/share/shareUserUse': () => reminder,
  '/pages/school/chooseCv': resumesWanted,
  '/pages/school-tutor/chooseCv': resumesWanted,
}

/** Chat apps read the page behind a link, but don't run it: the lines of its head that tell them what it shows. */
export const cardLines = (services: Services) => (url: string) => {
  const { pathname, searchParams } = new URL(url)
  const site = services.address.of(url)
  try {
    const card = cards[pathname]?.(services, searchParams, site)
    if (!card)
      return ''
    const image = card.picture ? drawable(`${site}/file/images/${card.picture}`) : `${site}/images/icon-512.png`
    // The first name is read by most of them, the second by QQ.
    return Object.entries({ title: ['name', card.title], description: ['description', card.text], image: ['image', image] })
      .filter(([, [, content]]) => content)
      .map(([property, [name, content]]) => `<meta property="og:${property}" itemprop="${name}" content="${escapeHtml(content).replaceAll('"', '&quot;')}">`)
      .join('')
  }
  catch (fault) {
    if (fault instanceof Refusal)
      return ''
    throw fault
  }
}
