import type { Participation } from '@domain/projects/workspace'
import type { Step } from '.'

/** Reflections named the participation that they are about; now they name its workspace as the app does. */
export const change: Step = ({ store }) => {
  const [articles, participations] = [store.records('articleInfo'), store.records('participation')]
  const nameOf = ({ projectType, sourceId, classId }: Participation) => [
    () => sourceId,
    () => Number(store.records('projectClass').get(classId)!.offer.split('-')[1]),
    () => store.records('memberOrder').get(sourceId)?.goodsId,
  ][projectType]()
  for (const article of articles.find({ from: 2 })) {
    const participation = participations.get(article.linkApplyId)
    if (participation)
      articles.updateQuietly(article, { linkApplyId: nameOf(participation), projectType: participation.projectType })
  }
}
