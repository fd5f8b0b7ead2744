import type { ListedCamp, ListedProject, VeltoProjectInfo } from '../records'

/** The kinds of offers on the projects tab, in their order. Page addresses contain `word`, most calls `code`. */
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

/** The names of these kinds, by `code`. Users can search for a name to find all offers of the kind. */
export const kindNames: Record<number, string> = Object.fromEntries(projectKinds.map(({ code, name }) => [code, name]))

export const projectKindOf = (word?: string) => projectKinds.find(kind => kind.word === word)
/** Courses and camps have record types of their own. All others are projects. */
export const isProject = ({ code }: Pick<ProjectKind, 'code'>) => code !== 1 && code !== 2

/** The ids of the filters in the catalogue. `getCategoryByProjectType` lists the entries of each. */
export const categoryGroups = {
  training: { place: 1, direction: 4 },
  camp: { jobOrientation: 7 },
  course: { industry: 14, segment: 15 },
  research: { place: 26, direction: 27, organiser: 58 },
  volunteer: { place: 28, direction: 29 },
} as const

const { training, camp, course, research, volunteer } = categoryGroups
/** The query field for each filter. `domain/calls/projects.ts` declares them. */
export const categoryFields = {
  [training.place]: 'chooseCityId',
  [training.direction]: 'chooseDirectionId',
  [camp.jobOrientation]: 'chooseJobOrientationId',
  [course.industry]: 'chooseIndustryId',
  [course.segment]: 'chooseSegmentsId',
  [research.place]: 'chooseCityId',
  [research.direction]: 'chooseDirectionId',
  [research.organiser]: 'chooseTeachingSchoolId',
  [volunteer.place]: 'chooseCityId',
  [volunteer.direction]: 'chooseDirectionId',
} as const
export type CategoryGroupId = keyof typeof categoryFields
export type CategoryField = typeof categoryFields[CategoryGroupId]

/** The sort orders of the catalogue. */
export const projectSorts = ['综合排序', '最多申请', '最新上架', '价格降序', '价格升序'].map((name, id) => ({ id, name }))

/**
 * Whether no term is open, so that users can't join. Camps without terms are always open, and so are programmes with a
 * page of their own, which lists the terms.
 */
export const isClosed = (offer: ListedCamp | ListedProject) =>
  !offer.gmtStart && ('timeType' in offer ? !!offer.timeType : !offer.projectType)

/** Where a project takes place, as the filter for places names it. */
export const placeOf = ({ addressType, location }: Pick<VeltoProjectInfo, 'addressType' | 'location'>) => addressType ? '远程' : location
