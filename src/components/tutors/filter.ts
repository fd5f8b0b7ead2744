import { categoryIds, standardIds } from '@domain/tutors/serviceIds'
import { serviceCategories, tutorIndustries } from '@domain/tutors/services'
import { computed, ref, watch } from 'vue'
import { keepInAddress } from '@/common/keepInAddress'
import { storage } from '@/platform/storage'

declare module '@/platform/storage' {
  interface Keys {
    /** Sort order and filters of the older list of tutors. */
    tutorScreen: [sort: number, filter: string]
  }
}

const icons: Record<number, string> = {
  [categoryIds.resumes]: 'i-tabler-file-text',
  [categoryIds.letters]: 'i-tabler-mail',
  [categoryIds.careers]: 'i-tabler-compass',
  [categoryIds.interviews]: 'i-tabler-microphone',
  [categoryIds.counselling]: 'i-tabler-heart-handshake',
  [categoryIds.questions]: 'i-tabler-message-2',
}
export const categories = Object.entries(serviceCategories)
  .map(([id, name]) => ({ id: Number(id), name, icon: icons[Number(id)] ?? 'i-tabler-user-star' }))

/**
 * The filters by service. Their ids are categories, except for resume revisions: few tutors revise resumes in both
 * languages, so each language has its own filter, whose id is a `serviceFixedId`.
 */
const services = [
  { id: standardIds.chineseResume, name: '简历修改 (中)' },
  { id: standardIds.englishResume, name: '简历修改 (英)' },
  ...categories.slice(1),
]

/**
 * Labels by which tutors can be filtered: certified, subsidised, with a discount on the first order, or with services
 * of their own.
 */
export const marks = { certified: 1, subsidised: 2, firstOrder: 3, custom: 4 } as const

/** The filters for lists of tutors. */
export const filterGroups = [
  {
    field: 'marks',
    title: '推荐',
    several: true,
    entries: [
      { id: marks.certified, name: '金选导师' },
      { id: marks.subsidised, name: '百万补贴' },
      { id: marks.firstOrder, name: '首单特价' },
      { id: marks.custom, name: '自创话题' },
    ],
  },
  { field: 'services', title: '服务类型', several: true, entries: services },
  { field: 'industries', title: '行业类型', several: true, entries: tutorIndustries.map(({ industryid, name }) => ({ id: industryid, name })) },
] as const

/** `price` has the minimum and the maximum; 0 for no limit. */
export type TutorFilter = Record<typeof filterGroups[number]['field'] | 'price', number[]>

export const noFilter: TutorFilter = { marks: [], price: [], services: [], industries: [] }

export const countOf = ({ price, ...groups }: TutorFilter) =>
  Object.values(groups).flat().length + (price.some(Boolean) ? 1 : 0)

/**
 * Sort order and filters of a page with a list of tutors. They are kept in the page's address, or if `lasting` on the
 * device for the next visit.
 */
export function useTutorFilter(lasting = false) {
  const sort = ref(1)
  const filter = ref(noFilter)
  const filterText = computed({
    get: () => countOf(filter.value) ? JSON.stringify(filter.value) : '',
    set: text => filter.value = { ...noFilter, ...text && JSON.parse(text) },
  })
  if (lasting) {
    [sort.value, filterText.value] = storage.get('tutorScreen') || [1, '']
    watch([sort, filterText], now => storage.set('tutorScreen', now))
  }
  else {
    keepInAddress({ sort, filter: filterText })
  }
  return { sort, filter }
}

/** The filters in the format of the request. */
export function filterFields({ marks: chosen, price: [minPrice, maxPrice], industries }: TutorFilter) {
  return {
    // The call has separate fields for one industry and for several.
    industry: industries[0] ?? -1,
    industries,
    ifJinXuanCheck: chosen.includes(marks.certified),
    ifBuTieCheck: chosen.includes(marks.subsidised),
    ifFirstOrderCheck: chosen.includes(marks.firstOrder),
    ifCreateCheck: chosen.includes(marks.custom),
    minPrice: minPrice || undefined,
    maxPrice: maxPrice || undefined,
  }
}
