import type { Resume } from '../records'
import type { SectionKey } from './sections'

/** The entries of a section. As there can be several custom sections, `rowId` says which of them is meant. */
export const itemsOf = ({ info: [lists] }: Pick<Resume, 'info'>, section: SectionKey, rowId?: number) =>
  (lists[section] ?? []).filter(item => section !== 'custom' || rowId === undefined || Number(item.customModuleId) === rowId)
