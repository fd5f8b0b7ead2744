/*
 * Turns the address of a shared page into Open Graph tags for that page's head. The pathname picks
 * a finder from a table, and the finder loads its record through the services with the link's
 * query parameters. `previewTags` then completes the picture's address, escapes the values and
 * leaves out empty ones. An unlisted path, a finder without a result and a thrown `Refusal` all
 * give an empty string, so a missing preview doesn't stop the page itself.
 */
import type { JobTrainingCamp, VeltoProjectInfo } from '@domain/records'
import type { Services } from '../services'
import { homepageTitle } from '@domain/community/linkTexts'
import { formatDate } from '@domain/dates'
import { truncateText } from '@domain/excerpts'
import { calendarShareContent, offerTitle } from '@domain/jobs/campus'
import { positionLine } from '@domain/jobs/positions'
import { closedFlag } from '@domain/people/closedAccount'
import { tests, testShareText } from '@domain/personality/tests'
import { isProject, projectKindOf } from '@domain/projects/kinds'
import { programmes } from '@domain/projects/programmes'
import { ambassadorInvitation, invitation, reminder } from '@domain/promotion/invitation'
import { defaultQuestionText, mockInterviewCard, predictionCard, questionPicturePath } from '@domain/questions/invitations'
import { resumeTitle } from '@domain/resumes/fileName'
import { resumePicture, templateText } from '@domain/resumes/linkTexts'
import { templateKinds } from '@domain/resumes/templateKinds'
import { escapeHtml, plainText } from '@domain/richText'
import { previewPicture, thumbnailOf } from '@domain/thumbnail'
import { tutorShareText } from '@domain/tutors/tutorForms'
import { Refusal } from '../refusals'
import { shownName } from '../services/people/names'
import { sharedResume } from '../services/resumes/sharedResumes'

/** The preview that chat apps show of a link. `picture` is a path below `FILE_URL`; the default is the app's icon. */
interface Preview { title: string, text: string, picture?: string }
/**
 * A finder has two ways to say that there is no preview: it returns undefined, or it lets a
 * `Refusal` from a service pass through. Other errors aren't caught here. `site` is the base
 * address for the link, needed by texts that mention it.
 */
type PreviewFinder = (services: Services, query: URLSearchParams, site: string) => Preview | undefined

/**
 * `defaultId` applies only if the link has no `id` parameter. An empty `id=` is passed on as it
 * is, because `??` replaces only null and undefined.
 */
const gift = (defaultId: number): PreviewFinder => ({ giftActivities }, query) => {
  const { shareTitle, shareContent, shareImg } = giftActivities.shown(giftActivities.get(query.get('id') ?? defaultId))
  return { title: shareTitle, text: shareContent, picture: shareImg }
}

/**
 * `||` also skips an empty logo, so the cover is used then. If that is empty too, `previewTags`
 * falls back to the app's icon.
 */
const position: PreviewFinder = ({ positions }, query) => {
  const job = positions.get(query.get('jobId'))
  return { title: job.jobName, text: positionLine(job), picture: job.companyLogo || job.shareCoverImg }
}

/**
 * A link can name a recruitment, a company or both. With a `campusId`, the recruitment supplies
 * the title and the company; `companyId` counts only if there is no recruitment or it has no
 * company id.
 */
const company: PreviewFinder = ({ campus, positions }, query) => {
  const recruitment = query.get('campusId') ? campus.get(query.get('campusId')) : undefined
  const { id, companyName, companyIntroduction, companyLogo } = positions.company(recruitment?.companyId ?? query.get('companyId'))
  return {
    title: recruitment?.campusTitle ?? companyName,
    text: plainText(companyIntroduction),
    picture: companyLogo || thumbnailOf(`company/${id}`),
  }
}

/**
 * A course without a subtitle gets an empty text, and so no description tag.
 */
const course: PreviewFinder = ({ courses }, query) => {
  const { courseName, subtitle = '', courseCoverImg } = courses.get(query.get('courseId'))
  return { title: courseName, text: subtitle, picture: courseCoverImg }
}

/**
 * Resolves `cvId` with `sharedResume`, as the PDF route does with its id, so both accept the same
 * ids. The picture is the same for every resume.
 */
const resume: PreviewFinder = ({ resumes }, query, site) => {
  const shared = sharedResume(resumes, query.get('cvId') ?? '')
  return { title: resumeTitle(shared, resumes.basic(shared.id)), text: `来自Velto简历${new URL(site).hostname}`, picture: resumePicture }
}

/**
 * `id` wins over `tmplId` if a link has both. For a university template the text is built from the
 * name without its suffix, so "某某大学简历模板" gives "某某大学"; other templates use their job name.
 */
const template: PreviewFinder = ({ catalogue }, query, site) => {
  const { name, jobName, ifStyle, shareCoverImg } = catalogue.card(catalogue.get(query.get('id') ?? query.get('tmplId')), undefined)
  return { title: name, text: templateText(ifStyle === templateKinds.university ? name.replace('简历模板', '') : jobName, site), picture: shareCoverImg }
}

/**
 * Without a tutor, `found &&` hands on the undefined, which means no preview.
 */
const tutor: PreviewFinder = ({ tutors }, query) => {
  const found = tutors.get(query.get('tutorId'))
  return found && { ...tutorShareText(found), picture: thumbnailOf(`tutor/${found.id}`) }
}

const previewOfProject = ({ details, projectCoverImg, projectName }: JobTrainingCamp | VeltoProjectInfo) =>
  ({ title: projectName, text: details?.introduction ?? '', picture: projectCoverImg })
/** A project or a camp, depending on the same parameter as on its page. */
const project: PreviewFinder = ({ camps, projects }, query) => {
  // Only a kind that `isProject` accepts is looked up in `projects`. Everything else, including a
  // parameter that gives no kind, is looked up in `camps`.
  const kind = projectKindOf(query.get('projectType') ?? '')
  return previewOfProject((kind && isProject(kind) ? projects : camps).get(query.get('projectId')))
}
/**
 * These links carry no project id. It comes from `programmes`, so the query is ignored.
 */
const programme = (name: keyof typeof programmes): PreviewFinder => ({ projects }) =>
  previewOfProject(projects.get(programmes[name].projectId))

const article: PreviewFinder = ({ articles }, query) => {
  const { title, summary, coverPic } = articles.published(query.get('id'))
  return { title, text: summary, picture: coverPic }
}

const question: PreviewFinder = ({ questions }, query) => {
  const { question: title, questionDesc } = questions.open(query.get('questionId'))
  return { title, text: truncateText(questionDesc, 30) }
}

/**
 * The title is the question that the answer belongs to. Markup is removed before the cut to 30, as
 * it would otherwise use up the length or be cut in the middle of a tag.
 */
const answer: PreviewFinder = ({ questions }, query) => {
  const found = questions.published(query.get('replyId'))
  return { title: questions.of(found).question, text: truncateText(plainText(found.replyInfo), 30) }
}

const member: PreviewFinder = ({ profiles }, query) => {
  // A missing `userId` becomes 0 here, since `Number(null)` is 0, and a text that isn't a number
  // becomes NaN.
  const profile = profiles.shown(Number(query.get('userId')))
  return profile && profile.ifLogOff !== closedFlag
    ? { title: homepageTitle(profile.name || 'Velto用户'), text: profile.introduction, picture: profile.headImg }
    : undefined
}

/**
 * The default text steps in when nothing is left of the description without its markup, for
 * example if it holds only a picture.
 */
const interviewQuestion: PreviewFinder = ({ bank }, query) => {
  const { question: title, questionDesc, companyName } = bank.get(query.get('interviewId'))
  const text = truncateText(plainText(questionDesc), 30) || defaultQuestionText(companyName)
  return { title, text, picture: questionPicturePath }
}

const questionSet: PreviewFinder = ({ bank }, query) => {
  const set = bank.sets.get(query.get('collectId'))
  return set && { title: set.question, text: defaultQuestionText(set.companyName), picture: questionPicturePath }
}

/**
 * Searches the fixed list of tests, so it needs no service. The empty text leaves out the
 * description tag.
 */
const test: PreviewFinder = (_, query) => {
  const found = Object.values(tests).find(({ testType }) => testType === query.get('testType'))
  return found && { title: testShareText(found), text: '', picture: questionPicturePath }
}

const jobOffer: PreviewFinder = ({ store }, query) => {
  const found = store.records('offerInfo').get(query.get('offerId'))
  return found && { title: offerTitle(found), text: '' }
}

/** `promotedGifts.get` throws if no gift is left: then there is no preview, and the giver's name isn't shown. */
const ambassador: PreviewFinder = ({ promotedGifts, users }, query) => {
  const userId = query.get('userId') ?? ''
  // Called only because it can throw; its result isn't used. It has to stay before the line that
  // reads the name.
  promotedGifts.get({ userId, memberId: '15', from: 'xyds' })
  return ambassadorInvitation(shownName(users.by({ userDesId: userId })!))
}

const resumeRequest: PreviewFinder = ({ resumeLinks }, query) => {
  const { title, description } = resumeLinks.get(query.get('linkId'))
  return { title, text: description, picture: 'share/resumes.svg' }
}

/**
 * Keys must equal the whole pathname, as there is no matching by prefix. A page that isn't listed
 * gets no tags, so a new page to share needs its own entry. Variants of a page point to the same
 * finder, and fixed cards are wrapped in functions that ignore the query.
 */
const finders: Record<string, PreviewFinder> = {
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
  '/pages/project/index': project,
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
  '/pages/recruitment/campus': ({ store }) => calendarShareContent(formatDate(store.now())),
  '/pages/recruitment/offer': jobOffer,
  '/pages/school-friend/shareFriendAmbassador': ambassador,
  '/pages/share/shareUserUse': () => reminder,
  '/pages/school/chooseCv': resumeRequest,
  '/pages/school-tutor/chooseCv': resumeRequest,
}

/** Open Graph tags for the head of the linked page. Chat apps read them for their preview, but run no scripts. */
export const previewTags = (services: Services) => (url: string) => {
  const { pathname, searchParams } = new URL(url)
  const site = services.address.baseUrlFor(url)
  try {
    // A pathname starts with a slash, so it can't hit an inherited property of the table such as
    // `constructor`.
    const preview = finders[pathname]?.(services, searchParams, site)
    if (!preview)
      return ''
    // A picture `share/resumes.svg` becomes `/file/images/share/resumes.svg` below the site before
    // `previewPicture` gets it. The address must be absolute, because chat apps fetch it from
    // outside the page.
    const image = preview.picture ? previewPicture(`${site}/file/images/${preview.picture}`) : `${site}/images/icon-512.png`
    // Most apps read `property`; QQ reads `itemprop`.
    return Object.entries({ title: ['name', preview.title], description: ['description', preview.text], image: ['image', image] })
      .filter(([, [, content]]) => content)
      .map(([property, [name, content]]) => `<meta property="og:${property}" itemprop="${name}" content="${escapeHtml(content).replaceAll('"', '&quot;')}">`)
      .join('')
  }
  catch (fault) {
    // A refusal costs only the preview. Other errors are thrown again, so that real failures don't
    // pass for a missing preview.
    if (fault instanceof Refusal)
      return ''
    throw fault
  }
}
