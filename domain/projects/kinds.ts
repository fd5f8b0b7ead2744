import type { ListedCamp, ListedProject, VeltoProjectInfo } from '../records'

/** What the projects tab offers, in the order of the catalogue. Addresses contain `word`, most calls `code`. */
export const projectKinds = [
  { word: 'course', code: 1, name: '微课堂' },
  { word: 'training', code: 0, name: '环球实训' },
  { word: 'camp', code: 2, name: '求职训练营' },
  { word: 'volunteer', code: 4, name: '国际义工' },
  { word: 'research', code: 3, name: '科研项目' },
] as const

export type ProjectKind = typeof projectKinds[number]
export type KindWord = ProjectKind['word']

export const kindCodes = Object.fromEntries(
  projectKinds.map(({ word, code }) => [word, code]),
) as Record<KindWord, number>

/** Names by code. A search for one of these names finds everything of this kind. */
export const kindNames: Record<number, string> = Object.fromEntries(projectKinds.map(({ code, name }) => [code, name]))

export const projectKindOf = (word?: string) => projectKinds.find(kind => kind.word === word)
/** Courses and camps have record types of their own. All others are projects. */
export const isProject = ({ code }: Pick<ProjectKind, 'code'>) => code !== 1 && code !== 2

/**
 * The query field for each group of filters. Every kind has groups of its own. `getCategoryByProjectType` lists the
 * entries of a group, and `domain/calls/projects.ts` declares its field.
 */
export const categoryFields = {
  1: 'chooseCityId',
  4: 'chooseDirectionId',
  7: 'chooseJobOrientationId',
  14: 'chooseIndustryId',
  15: 'chooseSegmentsId',
  26: 'chooseCityId',
  27: 'chooseDirectionId',
  28: 'chooseCityId',
  29: 'chooseDirectionId',
  58: 'chooseTeachingSchoolId',
} as const
export type CategoryGroupId = keyof typeof categoryFields
export type CategoryField = typeof categoryFields[CategoryGroupId]

/** The sort orders of lists. */
export const projectSorts = ['综合排序', '最多申请', '最新上架', '价格降序', '价格升序'].map((name, id) => ({ id, name }))

/**
 * Whether users can't join, because there is no open term. Camps without terms are always open, and so are programmes
 * with a page of their own, which lists the terms.
 */
export const isClosed = (offer: ListedCamp | ListedProject) =>
  !offer.gmtStart && ('timeType' in offer ? !!offer.timeType : !offer.projectType)

/** The place of a project, as the filter names it. */
export const placeOf = ({ addressType, location }: Pick<VeltoProjectInfo, 'addressType' | 'location'>) => addressType ? '远程' : location
