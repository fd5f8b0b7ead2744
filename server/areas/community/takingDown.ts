/*
 * Adds a queue to the staff's desk in which they paste the address of a page and take down what is
 * published there. `contentAt` reads a kind and an id from the address, `contentsAt` adds the
 * answers, comments or evaluations that belong to it, and `find` turns each into a
 * `PublishedContent` with its own `takeDown`. Entries travel to the desk and back as a single
 * number made from kind and id. Content is looked up afresh from that number both for showing and
 * for deciding, so what is no longer published drops out of the list.
 */
import type { Area } from '../../api'
import { answerStates, articleKinds, articleStates, questionStates } from '@domain/community/states'
import { experienceFacts } from '@domain/community/writing'
import { truncateText } from '@domain/excerpts'
import { answerTypes, bankAnswerStates as interviewAnswerStates, isPublic } from '@domain/questions/bank'
import { plainText } from '@domain/richText'
import { notEmpty } from '../../store'

/** The pages that show published content, also those of shared links, and the parameter with its id. */
const contentPages = [
  { kind: 'article', page: 'community/articleInfo', field: 'id' },
  { kind: 'article', page: 'pro-sch/details', field: 'id' },
  { kind: 'answer', page: 'community/answerInfo', field: 'replyId' },
  { kind: 'question', page: 'community/questionInfo', field: 'questionId' },
  { kind: 'interviewAnswer', page: 'interview/interviewInfo', field: 'replyId' },
  { kind: 'interviewQuestion', page: 'interview/interviewInfo', field: 'interviewId' },
  { kind: 'homepage', page: 'community/homepage', field: 'userId' },
  { kind: 'tutor', page: 'tutor/tutorDetails', field: 'tutorId' },
  { kind: 'tutor', page: 'mentor-tutor/tutorDetails', field: 'tutorId' },
  { kind: 'course', page: 'course/', field: 'courseId' },
  { kind: 'camp', page: 'project/index', field: 'projectId' },
] as const
/**
 * Tutors, courses and camps can't be taken down themselves. Their pages only lead to evaluations,
 * which have no address of their own, and neither have comments.
 */
type Kind = Exclude<typeof contentPages[number]['kind'], 'tutor' | 'course' | 'camp'> | 'comment' | 'evaluation'

/** Finds the content for an address of the app, which may be part of a longer text. */
function contentAt(text: string) {
  // For `看这个/pages/community/articleInfoShare?id=7，有人` this gives the path
  // `community/articleInfoShare` and the query `id=7`. Without a match the path is empty and fits
  // no page.
  const [, path = '', query] = /pages\/([\w-]+\/\w+)\?([\w=&%-]+)/.exec(text) ?? []
  const fields = new URLSearchParams(query)
  // The first fit wins, so an interview address with both `replyId` and `interviewId` means the
  // answer, which is listed before the question. Comparing only the start of the path also accepts
  // pages such as `articleInfoShare`. An id that is missing, 0 or not a number is passed over.
  const place = contentPages.find(({ page, field }) => path.startsWith(page) && Number(fields.get(field)))
  return place && { kind: place.kind, id: Number(fields.get(place.field)) }
}

/** Published content that can be taken down. */
interface PublishedContent {
  /**
   * Serves as the title in the queue and opens the message to the author.
   */
  name: string
  userId: number
  text: string
  /** Whether the author can't correct the content and submit it again. */
  ifFinal?: boolean
  /** Takes the content down, and returns the address of the page on which its author can correct it. */
  takeDown: (reason: string) => string
}

/** Lets the staff take down content, and tells its author the reason. */
export const takingDown: Area = (_, services) => {
  const { articles, bank, desk, evaluations, interviewReplies, messages } = services
  const { posts, profiles, questions, reactions, tutors, userLabels, users } = services

  const find: Record<Kind, (id: number) => PublishedContent | undefined> = {
    article(id) {
      const article = articles.records.get(id)
      // Covers a missing record, too, since its status is then undefined.
      if (article?.status !== articleStates.published)
        return
      const isExperience = article.from === articleKinds.experience
      return {
        name: `${isExperience ? '面经' : '文章'}《${article.title}》`,
        userId: article.userId,
        text: [...experienceFacts(article), plainText(article.content)].join(' · '),
        takeDown(reason) {
          articles.returnToAuthor(article, reason)
          return `/pages/community/${isExperience ? 'publishInterview' : 'publishArticle'}?articleId=${id}`
        },
      }
    },
    question(id) {
      const question = questions.records.get(id)
      return question?.status === questionStates.open
        ? {
            name: `提问“${question.question}”`,
            userId: question.userId,
            text: question.questionDesc,
            takeDown(reason) {
              questions.refuse(question, reason)
              return `/pages/community/askQuestion?questionId=${id}`
            },
          }
        : undefined
    },
    answer(id) {
      const answer = questions.answers.get(id)
      return answer?.ifReply === answerStates.published
        ? {
            name: `对“${questions.of(answer).question}”的回答`,
            userId: answer.userId,
            text: plainText(answer.replyInfo),
            takeDown(reason) {
              questions.returnToAuthor(answer, reason)
              return `/pages/community/questionReply?questionId=${answer.questionId}`
            },
          }
        : undefined
    },
    interviewQuestion(id) {
      const question = bank.records.get(id)
      // A question without an author is left out, as there would be nobody to notify.
      return question?.userId && isPublic(question)
        ? {
            name: `面试题“${question.question}”`,
            userId: question.userId,
            text: question.questionDesc,
            ifFinal: true,
            takeDown(reason) {
              bank.decide(id, reason)
              return '/pages/interview/myInterview?createType=1'
            },
          }
        : undefined
    },
    interviewAnswer(id) {
      const reply = interviewReplies.records.get(id)
      return reply?.userId && reply.status === interviewAnswerStates.published
        ? {
            name: `对面试题“${bank.records.get(reply.questionId)!.question}”的回答`,
            userId: reply.userId,
            text: plainText(reply.replyInfo),
            takeDown(rejectionReason) {
              interviewReplies.records.update(id, { status: interviewAnswerStates.rejected, rejectionReason })
              // Opens the question, not the reply, because the author writes the corrected answer
              // there.
              return `/pages/interview/interviewInfo?interviewId=${reply.questionId}&from=myAnswer`
            },
          }
        : undefined
    },
    // The address names the user, so the entry goes by the user's id, while the update of the
    // profile below needs the profile's own `id`.
    homepage(userId) {
      const profile = profiles.records.first({ userId })
      if (!profile)
        return
      const { id, name, headImg, backgroundUrlApp, introduction } = profile
      const { tel, email, wechat } = profiles.contactsShownOf({ id: userId })
      // Gives the staff paths at which they can look at the pictures. Empty ones stay empty and
      // are filtered out below.
      const pictures = [headImg, backgroundUrlApp].map(url => url && `/file/images/${url}`)
      const shown = [name, ...pictures, introduction, tel, email, wechat].filter(Boolean)
      // With nothing left to show there is nothing to take down, so a homepage leaves the list
      // once its texts, pictures and contacts are gone.
      return shown.length
        ? {
            name: `“${name}”主页上的昵称、头像、背景图、介绍和联系方式`,
            userId,
            text: shown.join('\n'),
            takeDown() {
              profiles.records.update(id, { name: '', headImg: '', backgroundUrlApp: '', introduction: '' })
              // Contacts are hidden by their switches here, not passed on as erased.
              profiles.changeContacts({ id: userId }, { ifShowTel: 0, ifShowEmail: 0, ifShowWechat: 0 })
              // Evaluations show the picture and name of the user's account. So that picture is removed, too, and the
              // name if it is the same as in the community profile.
              const isSame = !!name && users.records.get(userId)!.nickName.startsWith(name)
              // Spreading `false` adds nothing, so a different nickname survives. With the profile
              // name `小本`, the nicknames `小本` and `小本2` are emptied, but `安娜` stays. The check for
              // an empty name matters because every string starts with the empty one.
              users.records.update(userId, { headImg: '', ...isSame && { nickName: '' } })
              // `headImg` still holds the picture from before the updates above, which is what
              // finds tutor entries with the same photo. Reading the profile again at this point
              // would miss them.
              tutors.records.find({ userId, photo: headImg }).forEach(tutor => tutors.records.update(tutor.id, { photo: '' }))
              return '/pages/community/editInfo'
            },
          }
        : undefined
    },
    comment(id) {
      const comment = reactions.comments.get(id)
      return comment && {
        name: `评论“${truncateText(comment.commentInfo, 30)}”`,
        userId: comment.userId,
        text: comment.commentInfo.length > 30 ? comment.commentInfo : '',
        ifFinal: true,
        takeDown() {
          const { kind, linkId } = comment
          // The content may have been taken down before its comment. Then `find` gives undefined,
          // and the comment is removed without any content being passed along.
          reactions.removeComment(comment, find[kind](linkId) && { id: linkId, userId: find[kind](linkId)!.userId })
          if (kind !== 'interviewAnswer')
            posts.updateScore(kind, linkId)
          return ''
        },
      }
    },
    evaluation(id) {
      // An evaluation whose text was already removed isn't found again, although its record with
      // the stars remains.
      const evaluation = evaluations.records.first({ id, userEvaluation: notEmpty })
      return evaluation && {
        name: `对“${evaluation.goodsName}”的评价`,
        userId: evaluation.userId,
        text: evaluation.userEvaluation,
        ifFinal: true,
        takeDown() {
          // Only removes the text of the evaluation, not its star rating.
          evaluations.records.updateQuietly(evaluation, { userEvaluation: '' })
          return ''
        },
      }
    },
  }

  // The desk needs one id per entry, but different kinds of content may have the same id.
  const kinds = Object.keys(find) as Kind[]
  // With the eight kinds in `find`, answer 5 becomes 5 * 8 + 2 = 42, and 42 gives back 42 % 8 = 2
  // for the kind and 5 for the id. Adding or reordering kinds changes the numbers, so entries
  // handed out before would then point to other content.
  const entryId = (kind: Kind, id: number) => id * kinds.length + kinds.indexOf(kind)
  const contentWithId = (number: number) => find[kinds[number % kinds.length]](Math.floor(number / kinds.length))

  /** The content at an address with its answers and comments, the latest first. */
  function contentsAt(address: string, first?: { limit: number }) {
    const named = contentAt(address)
    if (!named)
      return []
    const { kind, id: questionId } = named
    // The `about` key, such as `course-1`, has to be built exactly as where evaluations are
    // stored.
    if (kind === 'tutor' || kind === 'course' || kind === 'camp') {
      // Evaluations with a `userName` are sample data, not texts of real users.
      return evaluations.records
        .find({ about: `${kind}-${questionId}`, userName: '', userEvaluation: notEmpty }, { latestFirst: true, ...first })
        .map(({ id }) => ({ kind: 'evaluation' as const, id }))
    }
    const answers = kind === 'question'
      ? questions.answers.ids({ questionId, ifReply: answerStates.published }, 'gmtReply').map(id => ({ kind: 'answer' as const, id }))
      : kind === 'interviewQuestion'
        ? interviewReplies.records.ids({ questionId, replyType: answerTypes.answer, status: interviewAnswerStates.published }, 'gmtReply')
            .map(id => ({ kind: 'interviewAnswer' as const, id }))
        : []
    // The named content is included without checking that it is published. `waiting` drops it
    // later if it isn't, while its comments can still be listed.
    const contents = [{ kind, id: questionId }, ...answers]
    // Covers comments on the answers as well: for question 3 with answer 9 it looks for
    // `question-3` and `answer-9`.
    const comments = reactions.comments
      .find({ about: contents.map(({ kind, id }) => `${kind}-${id}`) }, { latestFirst: true, ...first })
      .map(({ id }) => ({ kind: 'comment' as const, id }))
    // The limit above applies to the comments alone, so the joined list is cut again. Without a
    // limit, `slice` keeps everything.
    return [...contents, ...comments].slice(0, first?.limit)
  }

  desk.queues.push({
    title: '下架内容',
    lookup: '文章、面经、问答、主页、导师、课程或训练营的网址',
    choices: ['下架'],
    remark: '原因，作者会看到',
    ifAnytime: true,
    ifFinal: true,
    waiting({ id } = {}, limit, search = '') {
      // An `id` asks for one known entry and takes precedence over the search text.
      const numbers = id ? [id] : contentsAt(search, limit).map(({ kind, id }) => entryId(kind, id))
      return numbers.flatMap((number) => {
        const published = contentWithId(number)
        if (!published)
          return []
        const details = `${userLabels.of(published.userId)}\n${truncateText(published.text, 120)}`
        return [{ id: number, title: published.name, details }]
      })
    },
    decide(id, _choice, reason) {
      // Expects content that is still published, as `contentWithId` gives undefined otherwise. The
      // name is taken before the removal, because `takeDown` may empty the fields it came from.
      const { name, userId, ifFinal, takeDown } = contentWithId(id)!
      const text = `${name}已下架：${reason}${ifFinal ? '' : '修改以后可以再次发布。'}`
      // `takeDown` runs first, as an argument, so the author hears nothing if it throws. The page
      // it returns goes into the notice.
      messages.notify(userId, '您发布的内容已下架', text, takeDown(reason))
    },
  })
}
