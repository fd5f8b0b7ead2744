import type { campPosters } from '@domain/promotion/items'
import type { User } from '@domain/records'
import type { PromotedItems } from './promotedItems'
import { promotedKinds } from '@domain/promotion/items'
import { poster, posterStyles } from '../posters'

/** The first words of a text that fit into a line, cut at punctuation if possible. */
const firstLine = (text: string) => text.match(/^.{1,19}(?=[，。；]|$)/u)?.[0] ?? text.slice(0, 19)

/** The two posters (SVG) for an item that a user promotes. They differ in texts and style. */
export function itemPosters(items: PromotedItems, user: User, id: string, address: string) {
  const { promoteName, subtitle } = items.get(user, id)
  const { mark, words } = promotedKinds[items.kind(id)]
  const shared = { mark, title: promoteName, text: firstLine(subtitle), address, caption: '扫码看看' }
  return words.map((lines, index) =>
    poster({ ...shared, words: lines }, index ? posterStyles.violet : posterStyles.red))
}

type Camp = typeof campPosters[keyof typeof campPosters]
/** The poster for a camp that an ambassador recommends. */
export const campPoster = ({ words, projectName }: Camp, subtitle: string, address: string) =>
  poster({ words, mark: '营', title: projectName, text: firstLine(subtitle), address, caption: '扫码看看训练营' }, posterStyles.blue)

/** The poster for an ambassador's invitation. */
export const invitationPoster = (name: string, address: string) =>
  poster({
    words: ['送你15天', '简历会员'],
    mark: '15天',
    title: `${name.slice(0, 10)}邀请你`,
    text: '翻译、模板、下载都打开',
    address,
    caption: '扫码领取',
  }, posterStyles.red)
