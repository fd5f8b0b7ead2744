import type { StylePair } from '@domain/records'
import type { Ref } from 'vue'
import type { TemplateSlide } from './TemplateStarter.vue'
import { resumeKinds } from '@domain/resumes/resumeKinds'
import { templatePicture } from '@domain/resumes/templatePicture'
import { ref, watch } from 'vue'
import { chooseByLogin } from '@/common/service'

/** The kinds of applicants in `resumeKinds`, but with 程序/研发 before 证券/基金. */
const situations = [...resumeKinds.slice(0, 5), resumeKinds[6], resumeKinds[5], resumeKinds[7]]

/** One template for each kind of applicant. */
export const starters = situations.map(({ name, text, chId, enId }): TemplateSlide => ({
  tmplId: chId,
  tmplIdEn: enId,
  name,
  text,
  ifMember: 0,
  previewImgCh: templatePicture(chId),
  previewImgEn: enId ? templatePicture(enId) : undefined,
}))

/** The general designs. Loads those up to `index` first, and three more when the last one is shown. */
export function useDesigns(index: Ref<number>) {
  const designs = ref<StylePair[]>([])
  const failed = ref(false)
  let total = Infinity
  let isLoading = false

  async function load() {
    const { length } = designs.value
    if (isLoading || length >= total)
      return
    isLoading = true
    failed.value = false
    try {
      const [client, path] = chooseByLogin(
        'app/tmplmall/getTmplMallListHome',
        'app/tmplmall/getTmplMallListHomeNoLogin',
      )
      const limit = length ? 3 : 3 * Math.floor((index.value + 1) / 3 + 1)
      const { page } = await client.get(path, { page: length / 3 + 1, limit })
      total = page.total
      designs.value = [...designs.value, ...page.records]
    }
    catch (fault) {
      failed.value = true
      throw fault
    }
    finally {
      isLoading = false
    }
  }
  watch(index, place => place === designs.value.length - 1 && load())
  void load()

  return { designs, failed, load }
}
