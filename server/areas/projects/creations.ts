import type { Stored } from '@domain/records'
import type { Area } from '../../api'
import { Refusal } from '../../refusals'
import { reachable } from '../../services/people/names'

/** What somebody has written about finding work, wherever it stands. */
interface Creation extends Stored { userId: number, url: string, prize: string }

declare module '../../store' {
  interface Kinds {
    creation: Creation
  }
}

const prizes = ['300元现金', '180天简历会员', '一本求职的书']
const unchosen = '未入选'

/** Works for the monthly prizes: handed in by their link, and chosen by the staff. */
export const creationsArea: Area = ({ post }, { desk, gifts, messages, store, users }) => {
  const creations = store.records('creation')

  post('app/activity/creation/save', ({ user, body }) => {
    // Other apps share a link in the midst of a text.
    const [url] = /https?:\/\/[\x21-\x7E]+/.exec(body.url) ?? []
    if (!url)
      throw new Refusal('请粘贴作品的链接，以http开头')
    if (creations.count({ userId: user.id, url }))
      throw new Refusal('这篇作品已经交过了')
    creations.insert({ userId: user.id, url, prize: '' })
  })

  desk.queues.push({
    title: '创作有奖',
    waiting: (one, first) =>
      creations
        .find({ prize: '', ...one }, first)
        .map(({ id, userId, url, gmtCreate }) => ({
          id,
          title: `${reachable(users.get(userId))}的作品`,
          details: `${url}\n${gmtCreate}`,
        })),
    choices: [...prizes, unchosen],
    ifFinal: true,
    decide(id, prize, remark) {
      const { userId, url } = creations.update(id, { prize })
      const arrived = prize === prizes[1] && gifts.award({ id: userId }, { days: 180 }, '创作有奖')
      const text = prize === unchosen ? '这次没有入选，下个月可以再来。' : `获得${prize}，${arrived ? `${arrived}已到账。` : '工作人员会联系您。'}`
      messages.notify(userId, '创作有奖评选结果', `${url}：${text}${remark}`, '/pages/project/create')
    },
  })
}
