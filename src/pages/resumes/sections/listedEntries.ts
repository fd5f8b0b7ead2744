import type { Resume, SectionEntry } from '@domain/records'
import type { SectionKey } from '@domain/resumes/sections'
import { sectionEntries } from '@domain/resumes/sectionEntries'
import { sections } from '@domain/resumes/sections'
import { computed, ref, toRaw } from 'vue'
import { noteSaved } from '@/common/loadForEditing'
import { deleteEntry } from '@/common/resumes/editedEntry'
import { editedResume, loadResume, rowOf } from '@/common/resumes/resumeCache'
import { http } from '@/common/service'
import { onShow, setTitle, useQuery } from '@/platform/pages'

/**
 * The entries of a section, reloaded each time the page is shown. Changes are visible at once, and undone if they fail.
 */
export function useEntries(section: SectionKey) {
  const resume = ref<Resume>(editedResume())
  const query = useQuery()
  const row = rowOf(resume.value, section, query.customModuleId)
  if (row)
    setTitle(row.customModuleName)
  if (row && section === 'custom')
    query.customModuleId = String(row.id)

  const list = computed(() => sectionEntries(resume.value, section, row?.id))

  async function load() {
    const loaded = await loadResume(resume.value.id)
    if (loaded)
      resume.value = loaded
  }
  onShow(load)

  /** Shows the changed entries during the request. */
  async function change(changed: SectionEntry[], send: () => Promise<unknown>) {
    const before = resume.value.info
    const others = before[0][section].filter(item => !list.value.includes(item))
    const shown = resume.value.info = [{ ...before[0], [section]: [...others, ...changed] }]
    noteSaved()
    try {
      await send()
      noteSaved()
      // If the resume was reloaded during the request, that response may be outdated.
      if (toRaw(resume.value.info) !== shown)
        void load()
    }
    catch (fault) {
      resume.value.info = before
      throw fault
    }
  }

  /** Swaps an entry with the one above it. */
  function moveUp(index: number) {
    const [upper, lower] = [list.value[index], list.value[index - 1]]
    return change([...list.value.slice(0, index - 1), upper, lower, ...list.value.slice(index + 1)], () =>
      http.change(sections[section].paths.move!, { lastId: upper.id, nextId: lower.id }))
  }

  const remove = (entry: SectionEntry) =>
    change(list.value.filter(({ id }) => id !== entry.id), () => deleteEntry(section, entry))

  return { resume, list, load, change, moveUp, remove }
}
