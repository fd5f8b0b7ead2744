import type { campPosters } from '@domain/promotion/items'
import type { User } from '@domain/records'
import type { PromotedItems } from './promotedItems'
import { promotedKinds } from '@domain/promotion/items'
import { poster } from '../posters'

/** As many whole clauses as a line holds. */
const line = (text: string) => text.match(/^.{1,19}(?=[，。；]|$)/u)?.[0] ?? text.slice(0, 19)

/** The two posters of something that a user recommends: other words, another style (SVG). */
export function itemPosters(items: PromotedItems, user: User, id: string, address: string) {
  const { promoteName, subtitle } = items.get(user, id)
  const { mark, words } = promotedKinds[items.kind(id)]
  const told = { mark, title: promoteName, text: line(subtitle), address, caption: '扫码看看' }
  return words.map((lines, index) => poster({ ...told, words: lines }, index ? 3 : 1))
}

type Camp = typeof campPosters[keyof typeof campPosters]
/** The poster of a camp that ambassadors recommend. */
export const campPoster = ({ words, projectName }: Camp, subtitle: string, address: string) =>
  poster({ words, mark: '营', title: projectName, text: line(subtitle), address, caption: '扫码看看训练营' }, 2)

/** An ambassador's invitation. */
export const invitationPoster = (name: string, address: string) =>
  poster({
    words: ['送你15天', '简历会员'],
    mark: '15天',
    title: `${name.slice(0, 10)}邀请你`,
    text: '翻译、模板、下载都打开',
    address,
    caption: '扫码领取',
  }, 1)
