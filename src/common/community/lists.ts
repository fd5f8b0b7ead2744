import type { Given } from '@domain/calls'
import type { Question } from '@domain/records'
import type { Fields } from '@/common/service'
import { addDays, formatDate, present } from '@domain/dates'
import { isLoggedIn } from '@/common/login'
import { http, httpNoToken } from '@/common/service'
import { ask, choose, toast } from '@/platform/dialogs'
import { emit } from '@/platform/events'

/** What each of the homepage's lists is told. `nums` says how much there is of everything. */
export interface ListProps {
  userId: number
  own: boolean
  nums: Given<'app/article/articleinfo/selStateNumV2'>
}

type ListPath
  = | 'article/articleinfo/queryPageByUserId'
    | 'project/questioninfo/getUserQuestionListByUserIdQueryPageV2'
    | 'project/questioninfo/getMyQuestionListV2'

/** Asks as the user, who sees more of their own. */
export const loadAs = <P extends ListPath>(path: P, ...fields: Fields<P>) =>
  (isLoggedIn() ? http : httpNoToken).get(path, ...fields)

/** What the owner can do with something they have written. Answers whether it was deleted. */
export async function tool(
  what: string,
  edit: (() => unknown) | undefined,
  remove: () => Promise<unknown>,
  { question = what === '回答' ? '确认删除此回答，删除后将无法重新回答？' : `确定删除此${what}？` }: { question?: string } = {},
) {
  const entry = await choose([...edit ? ['编辑'] : [], '删除'])
  if (entry === '编辑')
    void edit?.()
  if (entry !== '删除' || !await ask(question))
    return false
  await remove()
  toast(`${what}已删除`)
  void emit('delRefresh', { msg: `${what}已删除` })
  return true
}

/** Answers stay readable, each with the question above it. Its asker can change that only before they delete it. */
export const whatStays = ({ replyNum }: Pick<Question, 'replyNum'>) => replyNum
  ? { question: '确定删除此提问？别人的回答会留下，上面仍会显示您的问题。不想留下的，请先编辑问题再删除。' }
  : {}

const dayOf = (time: string) => {
  const now = present()
  return time.startsWith(formatDate(now)) ? '今天' : time.startsWith(formatDate(addDays(now, -1))) ? '昨天' : '更早'
}

/** The day stands above its first entry, and nothing above a list that is all of older days. */
export function dayHead(times: string[], index: number) {
  if (!times[index] || dayOf(times[0]) === '更早')
    return ''
  const day = dayOf(times[index])
  return index === 0 || dayOf(times[index - 1]) !== day ? day : ''
}
