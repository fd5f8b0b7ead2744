import type { Participation } from '@domain/projects/workspace'
import type { Step } from '.'

/**
 * The `linkApplyId` of a reflection was the id of the participation. Now it is the id by which the app opens the
 * workspace: of an application, a project or a camp package, depending on `projectType`.
 */
export const change: Step = ({ store }) => {
  const [articles, participations] = [store.records('articleInfo'), store.records('participation')]
  const applyIdOf = ({ projectType, sourceId, classId }: Participation) => [
    () => sourceId,
    () => Number(store.records('projectClass').get(classId)!.offer.split('-')[1]),
    () => store.records('memberOrder').get(sourceId)?.goodsId,
  ][projectType]()
  for (const article of articles.find({ from: 2 })) {
    const participation = participations.get(article.linkApplyId)
    if (participation)
      articles.updateQuietly(article, { linkApplyId: applyIdOf(participation), projectType: participation.projectType })
  }
}
