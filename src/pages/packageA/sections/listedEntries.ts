import type { Resume, SectionItem } from '@domain/records'
import type { SectionKey } from '@domain/resumes/sections'
import { sections } from '@domain/resumes/sections'
import { itemsOf } from '@domain/resumes/sectionSummary'
import { computed, ref } from 'vue'
import { editedResume, loadResume, rowOf } from '@/common/resumes/editSession'
import { http } from '@/common/service'
import { onShow, setTitle } from '@/platform/pages'

/**
 * The entries of a section, fresh each time the page is seen. Changes show at once and are taken back where they
 * fail.
 */
export function useEntries(section: SectionKey) {
  const resume = ref<Resume>(editedResume())
  const row = rowOf(resume.value, section)
  if (row)
    setTitle(row.customModuleName)

  const list = computed(() => itemsOf(resume.value, section, row?.id))
  let changes = 0

  async function load() {
    const asked = changes
    const loaded = await loadResume(resume.value.id)
    // What was changed meanwhile may not be in it yet.
    if (loaded && asked === changes)
      resume.value = loaded
  }
  onShow(load)

  /** Shows the entries as they will be once the server has agreed. */
  async function change(changed: SectionItem[], send: () => Promise<unknown>) {
    changes++
    const before = resume.value
    const others = before.info[0][section].filter(item => !list.value.includes(item))
    resume.value = { ...before, info: [{ ...before.info[0], [section]: [...others, ...changed] }] }
    try {
      await send()
    }
    catch (fault) {
      resume.value = before
      throw fault
    }
  }

  /** Swaps an entry with the one above it. */
  function moveUp(index: number) {
    const [upper, lower] = [list.value[index], list.value[index - 1]]
    return change([...list.value.slice(0, index - 1), upper, lower, ...list.value.slice(index + 1)], () =>
      http.change(sections[section].paths.move!, { lastId: upper.id, nextId: lower.id }))
  }

  const remove = (id: number) =>
    change(
      list.value.filter(item => item.id !== id),
      () => http.post(sections[section].paths.update, { id, delFlag: 0 }),
    )

  return { resume, list, load, change, moveUp, remove }
}
