import type { CallReply } from '@domain/calls'
import type { FieldVersions } from '@domain/fieldVersions'
import type { ArticleInfo, ArticleText, InterviewFacts } from '@domain/records'
import { articleStates } from '@domain/community/states'
import { editorTextLength, isBlank } from '@domain/community/writing'
import { computed, ref } from 'vue'
import { newId } from '@/common/sendOnce'
import { useServerDraft } from '@/common/serverDraft'
import { http } from '@/common/service'
import { toast } from '@/platform/dialogs'
import { Refused } from '@/platform/errors'
import { useNavigation, useQuery } from '@/platform/pages'
import { stack } from '@/platform/stack'
import { storage } from '@/platform/storage'

/** The idempotency key of a new article: repeated requests don't create a second one. */
interface Idempotent { begun?: string }
type Fields = Partial<Omit<ArticleText, 'wordsNum'> & InterviewFacts>
type LoadedArticle = CallReply<'app/article/articleinfo/getArticleAndDraftById'> | undefined

const isDeleted = (fault: unknown) => fault instanceof Refused && fault.code === 404

const draftNames = { 1: 'article', 2: 'reflection', 3: 'interview' }

/**
 * An article that is being edited. `blank` has the fields that the page edits. Changes to a published article are saved
 * in a draft of their own until they are submitted. `linkApplyId` and `projectType` identify the project that a
 * reflection is about. If several pages edit the same article, each needs its own `draftName`, under which the device
 * stores unsaved input.
 */
export function useArticleDraft<T extends Fields & { id: number }>(
  blank: T,
  from: ArticleInfo['from'],
  { offersToDiscard = true, linkApplyId = '', projectType = '0', draftName = draftNames[from] } = {},
) {
  const query = useQuery()
  const { articleId } = query
  const { goBack } = useNavigation()
  /** The id of the published article that is being changed, or 0. */
  const published = ref(0)
  /**
   * Whether a request to submit the article was sent. If its response got lost, the article may be submitted already.
   */
  let isSubmitted = false
  const article = ref<ArticleInfo>()

  async function send(
    form: T & Idempotent,
    more: { id: number, linkId?: number, status: 0 | 3, ifDraft?: 1, typedOver?: FieldVersions },
  ): Promise<ArticleInfo> {
    // A new article also gets the fields that other pages edit.
    const { begun, ...fields } = more.id || more.linkId ? form : { ...article.value, ...form }
    const { content, topics } = fields
    try {
      const { articleInfo } = await http.post(
        more.id ? 'app/article/articleinfo/update' : 'app/article/articleinfo/save',
        {
          ...fields,
          ...(content !== undefined && { wordsNum: editorTextLength(content) }),
          ...(topics && { tagList: topics }),
          from,
          ...(linkApplyId && { linkApplyId, projectType }),
          ...(!more.id || isSubmitted) && { begun },
          ...more,
          // `begun` identifies this page and not a version of the text, so it can't conflict with changes from
          // elsewhere.
          ...{ typedOver: { ...more.typedOver, begun: undefined } },
        },
      )
      return articleInfo
    }
    catch (fault) {
      if (!isDeleted(fault) || !(more.id || more.linkId))
        throw fault
      // The article was deleted elsewhere, so its text becomes a new article.
      published.value = 0
      const articleInfo = await send(form, { id: 0, linkId: 0, status: more.status })
      // Other open pages that edit the deleted article continue with the new one.
      for (const { query } of stack.filter(page => page.query.articleId === String(more.linkId || more.id)))
        query.articleId = String(articleInfo.id)
      return articleInfo
    }
  }
  const isEmpty = ({ id, topics: _, begun: __, ...fields }: T & Idempotent) =>
    !id && Object.values(fields).every(text => isBlank(String(text)))

  /** Finds unsaved input for this article, even if it was stored under another name. */
  const storedKey = articleId && storage.keys<`draft.${string}`>(`draft.${draftName}-`)
    .find(key => (storage.get(key) as Partial<T>).id === Number(articleId))
  const name = storedKey
    ? storedKey.replace('draft.', '')
    : `${draftName}-${articleId || (linkApplyId ? `${projectType}-${linkApplyId}` : 'new')}`

  const draft = useServerDraft<T & Idempotent>(name, { ...blank, begun: newId() }, {
    saveDraft: async (form, { typedOver }) => {
      // Keeps the response, which may say why the staff took the article down.
      article.value = await send(form, { id: form.id, linkId: published.value, status: articleStates.draft, typedOver })
      const { id } = article.value
      // Puts the draft's id into the page's address, so that a reload opens the same draft again.
      if (!published.value)
        query.articleId = String(id)
      return { id } as Partial<T>
    },
    isEmpty,
    discard: offersToDiscard
      ? () => ({ text: '不保存', remove: id => http.change('app/article/articleinfo/delete/:id', { id, ifDraft: 1 }) })
      : undefined,
  })

  const load = (article: T) => draft.load({ ...article, begun: draft.form.value.begun })

  /** The id of a draft on the device from an earlier visit. It may have been submitted or deleted since. */
  const earlierId = draft.form.value.id
  async function find(): Promise<LoadedArticle> {
    const { articleId } = query
    const id = articleId || earlierId
    if (!id)
      return
    const loaded = await http.get('app/article/articleinfo/getArticleAndDraftById', { id }).catch((fault): undefined => {
      if (!isDeleted(fault) || !(published.value || draft.form.value.id))
        throw fault
    })
    return articleId || loaded?.articleInfoEntity.status === articleStates.draft ? loaded : undefined
  }

  /** Fills the form with the article. */
  function fillForm(found: LoadedArticle) {
    if (!found) {
      // The article was deleted elsewhere, so its text becomes a new article.
      published.value = 0
      draft.form.value.id = 0
      return
    }
    const { articleInfoEntity, articleInfoDraft } = found
    if (articleInfoEntity.status === articleStates.inReview) {
      toast('审核中，请耐心等待')
      return goBack()
    }
    const isPublished = articleInfoEntity.status === articleStates.published
    published.value = isPublished ? articleInfoEntity.id : articleInfoEntity.linkId
    article.value = articleInfoDraft ?? articleInfoEntity
    const shown = Object.fromEntries(
      Object.keys(blank).map(field => [field, article.value![field as keyof ArticleInfo]]),
    ) as T
    load({ ...shown, id: isPublished && !articleInfoDraft ? 0 : article.value.id })
    query.articleId ||= String(articleInfoEntity.id)
  }

  /** Loads the article. Called again, it adds the changes of other pages and devices. */
  const loadArticle = () => draft.read(find, fillForm)

  /** Submits the article. A new one is saved as a draft first, so that a repeated request can't create a second one. */
  async function submit() {
    if (!published.value && !draft.form.value.id)
      await draft.save(true)
    isSubmitted = true
    await draft.close((form, { typedOver }) => published.value
      ? send(form, { id: published.value, status: articleStates.inReview, typedOver })
      : send(form, { id: form.id, status: articleStates.inReview, ifDraft: 1, typedOver }))
  }

  const reason = computed(() => article.value?.status === articleStates.returned ? article.value.reason || '请修改后重新提交' : '')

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
