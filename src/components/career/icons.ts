import type { SubjectKind } from '@domain/records'

/** The icons for the nine steps of a career plan. */
export const stepIcons = [
  'i-tabler-file-text',
  'i-tabler-compass',
  'i-tabler-school',
  'i-tabler-building-factory-2',
  'i-tabler-briefcase',
  'i-tabler-flag',
  'i-tabler-message-2',
  'i-tabler-report-analytics',
  'i-tabler-download',
]

export const subjectIcons: Record<SubjectKind, string> = { 1: stepIcons[2], 2: stepIcons[3], 3: stepIcons[4] }
