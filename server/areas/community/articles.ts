/*
 * Covers the life of an article: reading, writing, review and fees. A request to save becomes
 * either a draft or a submission, depending on its status. A submission waits in the review queue,
 * where the staff publish it or return it to its author. Published interview experiences then
 * appear in a second queue, from which the staff can select them for a fee. A published article
 * can have a separate draft, so it stays readable while its author works on changes.
 */
import type { CallInput } from '@domain/calls'
import type { ArticleInfo, Draft, User } from '@domain/records'
import type { Area, GuestCall } from '../../api'
import { articleKinds, articleStates } from '@domain/community/states'
import { experienceFacts, mostTopics } from '@domain/community/writing'
import { incomeTypes } from '@domain/money/earnings'
import { Refusal, removeOwn, requireOwn } from '../../refusals'
import { textWithPictures } from '../../services/community/posts'
import { textAndPictures } from '../../services/desk'
import { paginate } from '../../utils/pagination'

const tags = ({ topics }: ArticleInfo) => topics.map(tagName => ({ tagName }))
const isInReview = ({ status }: ArticleInfo) => status === articleStates.inReview

/** Reading articles and interview experiences. */
export const articles: Area = ({ get, guest }, { articles, catalogue, posts, readings }) => {
  /** Resume templates to suggest below an article about resumes, or below an interview experience for the same job. */
  function templatesFor({ from, topics, interviewPosition }: ArticleInfo) {
    // An experience searches by its position, so one for "产品经理" gets templates for that job. An
    // article with a topic such as "简历技巧" searches with an empty text. Other articles get none,
    // and two is the most for both.
    const isAboutResumes = topics.some(topic => topic.includes('简历'))
    return from === articleKinds.experience || isAboutResumes ? catalogue.search(from === articleKinds.experience ? interviewPosition : '').slice(0, 2) : []
  }

  function withDetails(article: ArticleInfo, user?: User) {
    // An article without a category gets the id 0, and the entity is then null.
    const { id = 0, name = '' } = readings.categoryOf(article) ?? {}
    return {
      articleInfoEntity: { ...articles.shown(article, user), articleCategoryId: id },
      articleTagsList: tags(article),
      articleCategoryEntity: id ? { id, name } : null,
      tmplResumeList: templatesFor(article).map(template => catalogue.card(template, user)),
    }
  }
  /** Authors get their own articles in any state. */
  function detail({ user, query }: GuestCall<'app/article/articleinfo/getArticleByIdNoLoginV2'>) {
    const article = articles.records.get(query.id)
    // A guest has no id, so no article counts as their own. For an author the view is not counted,
    // and `articles.published` is not asked.
    const isOwn = article && article.userId === user?.id
    return withDetails(isOwn ? article : articles.countView(articles.published(query.id), user), user)
  }
  // The four paths share one handler, so a change to the reply reaches them all. With `get` there
  // is a signed-in user, with `guest` there may be none.
  get('app/article/articleinfo/getArticleByIdV2', detail)
  get('app/article/articleinfo/getArticleById', detail)
  guest.get('app/article/articleinfo/getArticleByIdNoLoginV2', detail)
  guest.get('app/article/articleinfo/getArticleByIdNoLogin', detail)
  guest.post('app/article/articleinfo/createThumbnail', ({ body }) => ({
    coverPicSmall: articles.shown(articles.published(body.id)).coverPicSmall,
  }))

  get('community/queryCommunityCollect', ({ user, query }) => ({
    list: paginate(posts.collectedBy(user), query, post => posts.shown(post, user)),
  }))
}

/** Topics for articles. */
export const articleTopics: Area = ({ guest, post }, { topics }) => {
  guest.get('article/subjectinfo/queryHotSubjectList', () => ({ list: topics.hot() }))
  guest.get('article/subjectinfo/querySubjectListByKeyword', ({ query }) => ({ list: topics.search(query.keyword) }))
  post('app/article/articleinfo/saveNewSubject', ({ body }) => {
    // The name goes through the same `chosen` as the topics of an article. An empty list means
    // that nothing usable was left of it.
    const names = topics.chosen([body.name], 1)
    if (!names.length)
      throw new Refusal('请输入话题')
    topics.add(names)
  })
}

/** Writing articles, saving them as drafts, and submitting them. */
export const ownArticles: Area = ({ get, post }, { articles, files, communityMembers, profiles, store, topics }) => {
  // An empty address removes a picture. An unchanged one passes without being looked up again. Any
  // other must be a file that `files.find` knows for this user.
  function picture(url: string, user: User, before = '') {
    if (url && url !== before && !files.find(url, user))
      throw new Refusal('图片不存在，请重新上传')
    return url
  }

  /** The article's fields from a request. Fields that the request omits stay unchanged. */
  function fieldsOf(
    {
      id,
      linkId,
      ifDraft: _,
      status,
      content,
      wordsNum = 0,
      coverPic,
      offerImg,
      tagList,
      from,
      ...facts
    }: CallInput<'app/article/articleinfo/save'>,
    user: User,
  ): Partial<Draft<ArticleInfo>> {
    // The stored version supplies the old pictures and the kind. A new article has none, hence the
    // optional chaining below.
    const before = articles.records.get(id || linkId)
    // Each conditional spread adds its key only if the request has the field: an undefined value
    // in the object could overwrite what is stored. `wordsNum` goes along with `content` only,
    // because its default of 0 would otherwise reset the count. `status` stays out, since saving
    // and submitting decide about that.
    return {
      ...facts,
      ...(content !== undefined && { content: textWithPictures(content), wordsNum }),
      ...(coverPic !== undefined && { coverPic: picture(coverPic, user, before?.coverPic) }),
      ...(offerImg !== undefined && { offerImg: picture(offerImg, user, before?.offerImg) }),
      ...(tagList && { topics: topics.chosen(tagList, from === articleKinds.experience ? 20 : mostTopics) }),
      // An existing article can't change its kind.
      from: before?.from ?? Object.values(articleKinds).find(kind => kind === from) ?? articleKinds.article,
    }
  }

  for (const path of ['save', 'update', 'updateStepOne'] as const) {
    post(`app/article/articleinfo/${path}`, ({ user, body, ipTerritory }) => {
      const { id, linkId = 0, status } = body
      const isSubmitted = status === articleStates.inReview
      // A published article can't be saved as a draft under its own id. Sending it for review is
      // allowed, unless the request is also marked `ifDraft`.
      if (articles.records.get(id)?.status === articleStates.published && (body.ifDraft || !isSubmitted))
        throw new Refusal('文章已发布，请重新打开后修改')
      // `linkId` comes first here: a request from a draft is compared by way of the article it
      // belongs to. The version check below then takes that article's draft if there is one, and
      // otherwise the article itself. It runs before anything is written, so a conflict changes
      // nothing.
      const changed = articles.records.get(linkId || id)
      const fields = fieldsOf(body, user)
      // An article in review has no version conflicts: only the page that submitted the article can still change it.
      if (changed)
        store.checkVersions(isInReview(changed) ? fields : articles.draftOf(changed) ?? changed, fields)
      // `fieldsOf` left out both ids, so they are put back for saving.
      const article = { ...fields, id, linkId }
      // Drafts are saved without a complete profile. Only submitting asks for one.
      if (!isSubmitted)
        return { articleInfo: articles.saveDraft(user, article) }
      if (!profiles.isComplete(user))
        throw new Refusal('请先完善社区身份')
      return { articleInfo: articles.submit(user, { ...article, ipTerritory }) }
    })
  }

  get('app/article/articleinfo/getArticleAndDraftById', ({ user, query }) => {
    const article = requireOwn(articles.records.get(query.id), user)
    // Only a published article is asked for a separate draft. The tags are those of the draft if
    // it exists, so they fit the version that is edited further.
    const draft = article.status === articleStates.published ? articles.draftOf(article) : undefined
    return { articleInfoEntity: article, articleInfoDraft: draft ?? null, articleTagsList: tags(draft ?? article) }
  })
  get('app/article/articleinfo/getDraftNum', ({ user }) => ({
    draftNum: articles.records.count({ userId: user.id, status: articleStates.draft }),
  }))
  get('app/article/articleinfo/delete/:id', ({ user, params, query }) =>
    removeOwn(articles.records.get(params.id), user, (article) => {
      // A request to delete a draft (`ifDraft`) must not delete an article that was submitted meanwhile.
      if (!query.ifDraft || article.status === articleStates.draft)
        articles.remove(article)
    }))

  get('app/article/articleinfo/getCreateNumThisMonth', ({ user }) => {
    // Authors with the same topics come first. If there are none, recommended members fill the
    // list, and `ifSameTopics` tells the page which of the two it got.
    const similarAuthors = communityMembers.withSameTopics(user, 10)
    return {
      createNum: articles.submittedThisMonth(user),
      ifSameTopics: similarAuthors.length > 0,
      userHomepageVoList: similarAuthors.length ? similarAuthors : communityMembers.recommended(user, 10),
    }
  })
}

/** Reviews of articles by the staff. */
export const articlesDesk: Area = (_, { articles, desk, earnings, messages, topics, userLabels, users }) => {
  desk.queues.push({
    title: '待审核的文章和面经',
    choices: ['通过', '退回'],
    // `byId` narrows the same search to one article. One that is no longer in review isn't found,
    // even by its id.
    waiting: (byId, limit) =>
      articles.records
        .find({ status: articleStates.inReview, ...byId }, limit)
        .map(({ id, title, content, topics, from, coverPic, offerImg, ...facts }) => ({
          id,
          title: `${from === articleKinds.experience ? '面经' : from === articleKinds.reflection ? '项目感言' : '文章'}：${title}`,
          details: [
            [...experienceFacts({ from, ...facts }), ...topics.map(topic => `#${topic}`)].join(' '),
            textAndPictures(content),
            ...[coverPic, offerImg].filter(Boolean).map(name => `/file/images/${name}`),
          ].join('\n'),
        })),
    decide(id, choice, remark) {
      const article = articles.records.get(id)!
      if (choice === '通过') {
        // `article` was read before publishing, and the test of `gmtPublish` below relies on that:
        // it must still show whether the article had been published earlier.
        articles.publish(article)
        topics.add(article.topics)
        // The article's topics are counted when it is first published, not after later changes.
        if (!article.gmtPublish)
          topics.countUses(article.topics)
        messages.notify(
          article.userId,
          '审核通过',
          `您的作品《${article.title}》已发布`,
          `/pages/community/articleInfo?id=${id}`,
        )
      }
      else {
        articles.returnToAuthor(article, remark)
        // Leads back to the editor for this kind of article. The remark is added to the message
        // only if the staff wrote one.
        const page = `/pages/community/${article.from === articleKinds.experience ? 'publishInterview' : 'publishArticle'}?articleId=${id}`
        messages.notify(
          article.userId,
          '审核未通过',
          `您的作品《${article.title}》需要修改${remark && `：${remark}`}`,
          page,
        )
      }
    },
  })
  // The page that asks users for interview experiences promises a fee for the selected ones.
  desk.queues.push({
    title: '精选面经',
    choices: ['精选'],
    inputs: { 稿费: ['100元', '200元', '300元'] },
    ifAnytime: true,
    ifFinal: true,
    // `ifChosen: null` keeps selected articles out, so each can earn its fee once.
    waiting: (byId, limit) =>
      articles.records
        .find(
          { from: articleKinds.experience, status: articleStates.published, ifChosen: null, ...byId },
          { ...limit, latestFirst: true },
        )
        .map(({ id, title, wordsNum, userId }) => ({
          id,
          title,
          details: `${userLabels.of(userId)}，${wordsNum}字\n/pages/community/articleInfo?id=${id}`,
        })),
    // Setting `ifChosen` takes the article out of this queue. The fee is one of the `inputs`
    // above, and `parseInt` stops at the first character that isn't a digit: "200元" becomes 200.
    decide(id, _choice, remark, { 稿费: fee = '' } = {}) {
      const { userId, title } = articles.records.updateQuietly(articles.records.get(id)!, { ifChosen: 1 })
      if (!users.get(userId))
        throw new Refusal('作者已经注销账号，稿费付不出去')
      earnings.add({ id: userId }, {
        serviceType: incomeTypes.articleFee,
        serviceName: title,
        orderDeserveFee: Number.parseInt(fee),
        gmtRelease: '',
      })
      messages.notify(userId, '您的面经被精选了', `《${title}》的稿费${fee}已进入钱包。${remark}`, '/pages/user/purse/purseIndex')
    },
  })
}
