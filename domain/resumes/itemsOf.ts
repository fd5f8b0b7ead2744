import type { Resume } from '../records'
import type { SectionKey } from './sections'

/** The entries of a section. Each custom one has its own, by the row under which it stands. */
export const itemsOf = ({ info: [lists] }: Pick<Resume, 'info'>, section: SectionKey, rowId?: number) =>
  (lists[section] ?? []).filter(item => section !== 'custom' || rowId === undefined || Number(item.customModuleId) === rowId)
