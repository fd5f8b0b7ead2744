import type { Taken } from '@domain/calls'
import type { ArticleInfo, Draft, User } from '@domain/records'
import type { Area, GuestCall } from '../../api'
import { factsOf, mostTopics } from '@domain/community/writing'
import { paginate } from '../../pagination'
import { own, Refusal, removeOwn } from '../../refusals'
import { textWithPictures } from '../../services/community/posts'
import { textAndPictures } from '../../services/desk'
import { reachable } from '../../services/people/names'

const tags = ({ topics }: ArticleInfo) => topics.map(tagName => ({ tagName }))

/** Articles and interview experiences, to read. */
export const articles: Area = ({ get, guest }, { articles, catalogue, posts, readings }) => {
  /** Whoever reads about resumes, or about an interview for some job, may want to begin one. */
  function templatesFor({ from, topics, interviewPosition }: ArticleInfo) {
    const isAboutResumes = topics.some(topic => topic.includes('简历'))
    return from === 3 || isAboutResumes ? catalogue.search(from === 3 ? interviewPosition : '').slice(0, 2) : []
  }

  function whole(article: ArticleInfo, user?: User) {
    const { id = 0, name = '' } = readings.categoryOf(article) ?? {}
    return {
      articleInfoEntity: { ...articles.shown(article, user), articleCategoryId: id },
      articleTagsList: tags(article),
      articleCategoryEntity: id ? { id, name } : null,
      tmplResumeList: templatesFor(article).map(template => catalogue.card(template, user)),
    }
  }
  /** Its author gets it in any state. */
  function detail({ user, query }: GuestCall<'app/article/articleinfo/getArticleByIdNoLoginV2'>) {
    const own = articles.records.get(query.id)
    return whole(own && own.userId === user?.id ? own : articles.read(articles.published(query.id), user), user)
  }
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

/** The topics that articles have. */
export const articleTopics: Area = ({ guest, post }, { topics }) => {
  guest.get('article/subjectinfo/queryHotSubjectList', () => ({ list: topics.hot() }))
  guest.get('article/subjectinfo/querySubjectListByKeyword', ({ query }) => ({ list: topics.search(query.keyword) }))
  post('app/article/articleinfo/saveNewSubject', ({ body }) => {
    const names = topics.chosen([body.name], 1)
    if (!names.length)
      throw new Refusal('请输入话题')
    topics.add(names)
  })
}

/** Writing articles, keeping them as drafts and handing them in. */
export const ownArticles: Area = ({ get, post }, { articles, files, homepages, profiles, store, topics }) => {
  function picture(url: string, user: User, before = '') {
    if (url && url !== before && !files.find(url, user))
      throw new Refusal('图片不存在，请重新上传')
    return url
  }

  /** What was sent of an article, as it may be kept. */
  function written(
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
    }: Taken<'app/article/articleinfo/save'>,
    user: User,
  ): Partial<Draft<ArticleInfo>> {
    const before = articles.records.get(id || linkId)
    return {
      ...facts,
      ...(content !== undefined && { content: textWithPictures(content), wordsNum }),
      ...(coverPic !== undefined && { coverPic: picture(coverPic, user, before?.coverPic) }),
      ...(offerImg !== undefined && { offerImg: picture(offerImg, user, before?.offerImg) }),
      ...(tagList && { topics: topics.chosen(tagList, from === 3 ? 20 : mostTopics) }),
      // Whatever editor it is changed in, it stays what it was.
      from: before?.from ?? (from === 3 || from === 2 ? from : 1),
    }
  }

  for (const path of ['save', 'update', 'updateStepOne'] as const) {
    post(`app/article/articleinfo/${path}`, ({ user, body, ipTerritory }) => {
      const { id, linkId = 0, status } = body
      if (articles.records.get(id)?.status === 1 && (body.ifDraft || status !== 3))
        throw new Refusal('文章已发布，请重新打开后修改')
      const changed = articles.records.get(linkId || id)
      const fields = written(body, user)
      // In review only the page that has handed it in still changes it, and doesn't know the title that it got here.
      if (changed)
        store.checkVersions(changed.status === 3 ? fields : articles.draftOf(changed) ?? changed, fields)
      const article = { ...fields, id, linkId }
      if (status !== 3)
        return { articleInfo: articles.keep(user, article) }
      if (!profiles.isComplete(user))
        throw new Refusal('请先完善社区身份')
      return { articleInfo: articles.submit(user, { ...article, ipTerritory }) }
    })
  }

  get('app/article/articleinfo/getArticleAndDraftById', ({ user, query }) => {
    const article = own(articles.records.get(query.id), user)
    const draft = article.status === 1 ? articles.draftOf(article) : undefined
    return { articleInfoEntity: article, articleInfoDraft: draft ?? null, articleTagsList: tags(draft ?? article) }
  })
  get('app/article/articleinfo/getDraftNum', ({ user }) => ({
    draftNum: articles.records.count({ userId: user.id, status: 0 }),
  }))
  get('app/article/articleinfo/delete/:id', ({ user, params, query }) =>
    removeOwn(articles.records.get(params.id), user, (article) => {
      // Another device may have handed it in meanwhile.
      if (!query.ifDraft || article.status === 0)
        articles.remove(article)
    }))

  get('app/article/articleinfo/getCreateNumThisMonth', ({ user }) => {
    const near = homepages.near(user, 10)
    return {
      createNum: articles.ofThisMonth(user),
      ifSameTopics: near.length > 0,
      userHomepageVoList: near.length ? near : homepages.recommended(user, 10),
    }
  })
}

/** What staff decide of articles, and how their authors hear of it. */
export const articlesDesk: Area = (_, { articles, desk, earnings, messages, topics, users }) => {
  desk.queues.push({
    title: '待审核的文章和面经',
    choices: ['通过', '退回'],
    waiting: (one, first) =>
      articles.records
        .find({ status: 3, ...one }, first)
        .map(({ id, title, content, topics, from, coverPic, offerImg, ...facts }) => ({
          id,
          title: `${from === 3 ? '面经' : from === 2 ? '项目感言' : '文章'}：${title}`,
          details: [
            [...factsOf({ from, ...facts }), ...topics.map(topic => `#${topic}`)].join(' '),
            textAndPictures(content),
            ...[coverPic, offerImg].filter(Boolean).map(name => `/file/images/${name}`),
          ].join('\n'),
        })),
    decide(id, choice, remark) {
      const article = articles.records.get(id)!
      if (choice === '通过') {
        articles.publish(article)
        topics.add(article.topics)
        // Its changes are no further use.
        if (!article.gmtPublish)
          topics.use(article.topics)
        messages.notify(
          article.userId,
          '审核通过',
          `您的作品《${article.title}》已发布`,
          `/pages/community/articleInfo?id=${id}`,
        )
      }
      else {
        articles.giveBack(article, remark)
        const page = `/pages/community/${article.from === 3 ? 'publishInterview' : 'publishArticle'}?articleId=${id}`
        messages.notify(
          article.userId,
          '审核未通过',
          `您的作品《${article.title}》需要修改${remark && `：${remark}`}`,
          page,
        )
      }
    },
  })
  // As the programme for experiences promises.
  desk.queues.push({
    title: '精选面经',
    choices: ['精选'],
    asks: { 稿费: ['100元', '200元', '300元'] },
    ifAnytime: true,
    ifFinal: true,
    waiting: (one, first) =>
      articles.records
        .find({ from: 3, status: 1, ifChosen: null, ...one }, { ...first, latestFirst: true })
        .map(({ id, title, wordsNum, userId }) => ({
          id,
          title,
          details: `${reachable(users.get(userId))}，${wordsNum}字\n/pages/community/articleInfo?id=${id}`,
        })),
    decide(id, _choice, remark, { 稿费: fee = '' } = {}) {
      const { userId, title } = articles.records.note(articles.records.get(id)!, { ifChosen: 1 })
      if (!users.get(userId))
        throw new Refusal('作者已经注销账号，稿费付不出去')
      earnings.add({ id: userId }, {
        serviceType: -3,
        serviceName: title,
        orderDeserveFee: Number.parseInt(fee),
        gmtRelease: '',
      })
      messages.notify(userId, '您的面经被精选了', `《${title}》的稿费${fee}已进入钱包。${remark}`, '/pages/user/purse/purseIndex')
    },
  })
}
