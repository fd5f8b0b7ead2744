import type { Given } from '@domain/calls'
import type { ArticleInfo, InterviewFacts, Written } from '@domain/records'
import type { Versions } from '@domain/versions'
import { isBlank, wordsIn } from '@domain/community/writing'
import { computed, ref } from 'vue'
import { newId } from '@/common/sendOnce'
import { useServerDraft } from '@/common/serverDraft'
import { http } from '@/common/service'
import { toast } from '@/platform/dialogs'
import { Refused } from '@/platform/faults'
import { useNavigation, useQuery } from '@/platform/pages'
import { stack } from '@/platform/stack'
import { storage } from '@/platform/storage'

/** By this the server knows a new article whose first answer got lost. */
interface Begun { begun?: string }
type Fields = Partial<Omit<Written, 'wordsNum'> & InterviewFacts>
type Found = Given<'app/article/articleinfo/getArticleAndDraftById'> | undefined

const isGone = (fault: unknown) => fault instanceof Refused && fault.code === 404

const names = { 1: 'article', 2: 'reflection', 3: 'interview' }

/**
 * An article while it is written, as far as a page shows it: `blank` names the fields. Changes to a published one
 * wait in a draft of their own until they are submitted. `linkApplyId` and `projectType` name the project that a
 * reflection is about. Where several pages write one article, each has a `word` of its own for what waits on the
 * device.
 */
export function useArticleDraft<T extends Fields & { id: number }>(
  blank: T,
  from: ArticleInfo['from'],
  { asksToStay = true, linkApplyId = '', projectType = '0', word = names[from] } = {},
) {
  const query = useQuery()
  const { articleId } = query
  const { goBack } = useNavigation()
  /** The published article that is changed here. */
  const published = ref(0)
  /** At least it was tried: the answer may have got lost. */
  let isSubmitted = false
  const article = ref<ArticleInfo>()

  async function send(
    form: T & Begun,
    more: { id: number, linkId?: number, status: 0 | 3, ifDraft?: 1, typedOver?: Versions },
  ): Promise<ArticleInfo> {
    // What begins anew also holds what its other pages say.
    const { begun, ...fields } = more.id || more.linkId ? form : { ...article.value, ...form }
    const { content, topics } = fields
    try {
      const { articleInfo } = await http.post(
        more.id ? 'app/article/articleinfo/update' : 'app/article/articleinfo/save',
        {
          ...fields,
          ...(content !== undefined && { wordsNum: wordsIn(content) }),
          ...(topics && { tagList: topics }),
          from,
          ...(linkApplyId && { linkApplyId, projectType }),
          ...(!more.id || isSubmitted) && { begun },
          ...more,
          // The page itself bears that mark, whatever the article was begun with.
          ...{ typedOver: { ...more.typedOver, begun: undefined } },
        },
      )
      return articleInfo
    }
    catch (fault) {
      if (!isGone(fault) || !(more.id || more.linkId))
        throw fault
      // Deleted elsewhere while somebody was still writing.
      published.value = 0
      const articleInfo = await send(form, { id: 0, linkId: 0, status: more.status })
      // Its other pages go on with what took its place.
      for (const { query } of stack.filter(page => page.query.articleId === String(more.linkId || more.id)))
        query.articleId = String(articleInfo.id)
      return articleInfo
    }
  }
  const isEmpty = ({ id, topics: _, begun: __, ...fields }: T & Begun) =>
    !id && Object.values(fields).every(text => isBlank(String(text)))

  /** What waits on the device keeps the name that it began with, also once the address names another draft. */
  const waiting = articleId && storage.keys<`draft.${string}`>(`draft.${word}-`)
    .find(key => (storage.get(key) as Partial<T>).id === Number(articleId))
  const name = waiting
    ? waiting.replace('draft.', '')
    : `${word}-${articleId || (linkApplyId ? `${projectType}-${linkApplyId}` : 'new')}`

  const draft = useServerDraft<T & Begun>(name, { ...blank, begun: newId() }, {
    keep: async (form, { typedOver }) => {
      // It may have been taken down meanwhile, and says why.
      article.value = await send(form, { id: form.id, linkId: published.value, status: 0, typedOver })
      const { id } = article.value
      // A phone may drop the page meanwhile: its address opens the same draft again.
      if (!published.value)
        query.articleId = String(id)
      return { id } as Partial<T>
    },
    isEmpty,
    discard: asksToStay
      ? () => ({ text: '不保存', remove: id => http.change('app/article/articleinfo/delete/:id', { id, ifDraft: 1 }) })
      : undefined,
  })

  const load = (article: T) => draft.load({ ...article, begun: draft.form.value.begun })

  /** What waited on the device belongs to a draft of an earlier visit. That may be handed in or deleted by now. */
  const earlier = draft.form.value.id
  async function find(): Promise<Found> {
    const { articleId } = query
    const id = articleId || earlier
    if (!id)
      return
    const found = await http.get('app/article/articleinfo/getArticleAndDraftById', { id }).catch((fault): undefined => {
      if (!isGone(fault) || !(published.value || draft.form.value.id))
        throw fault
    })
    return articleId || found?.articleInfoEntity.status === 0 ? found : undefined
  }

  /** Shows the draft, where there is one. */
  function show(found: Found) {
    if (!found) {
      // Deleted elsewhere: what stands here begins anew.
      published.value = 0
      draft.form.value.id = 0
      return
    }
    const { articleInfoEntity, articleInfoDraft } = found
    if (articleInfoEntity.status === 3) {
      toast('审核中，请耐心等待')
      return goBack()
    }
    const isPublished = articleInfoEntity.status === 1
    published.value = isPublished ? articleInfoEntity.id : articleInfoEntity.linkId
    article.value = articleInfoDraft ?? articleInfoEntity
    const shown = Object.fromEntries(
      Object.keys(blank).map(field => [field, article.value![field as keyof ArticleInfo]]),
    ) as T
    load({ ...shown, id: isPublished && !articleInfoDraft ? 0 : article.value.id })
    query.articleId ||= String(articleInfoEntity.id)
  }

  /** Also once more, as another page or device may have changed it. */
  const loadArticle = () => draft.read(find, show)

  /** Hands the article to the staff: as a draft with an id, so that a lost answer leads to no second one in review. */
  async function submit() {
    if (!published.value && !draft.form.value.id)
      await draft.save(true)
    isSubmitted = true
    await draft.close((form, { typedOver }) => published.value
      ? send(form, { id: published.value, status: 3, typedOver })
      : send(form, { id: form.id, status: 3, ifDraft: 1, typedOver }))
  }

  const reason = computed(() => article.value?.status === 2 ? article.value.reason || '请修改后重新提交' : '')

  return {
    ...draft,
    load,
    reason,
    article,
    published,
    loadArticle,
    submit,
  }
}
