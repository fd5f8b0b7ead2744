import type { Resume, SectionEntry } from '../records'
import type { SectionKey } from './sections'

/** The entries of a section. As there can be several custom sections, `rowId` says which of them is meant. */
export function sectionEntries<Key extends SectionKey>(
  { info: [lists] }: Pick<Resume, 'info'>,
  section: Key,
  rowId?: number,
): SectionEntry<Key>[] {
  const items: SectionEntry[] = lists[section] ?? []
  return items.filter(item => section !== 'custom' || rowId === undefined || Number(item.customModuleId) === rowId)
}
