import type { CallReply } from '@domain/calls'
import type { Question } from '@domain/records'
import type { CallArguments } from '@/common/service'
import { addDays, currentTime, formatDate } from '@domain/dates'
import { isLoggedIn } from '@/common/login'
import { http, httpNoToken } from '@/common/service'
import { ask, choose, toast } from '@/platform/dialogs'
import { emit } from '@/platform/events'

/** The props of the lists on a homepage. `nums` has the number of entries in each list. */
export interface ListProps {
  userId: number
  own: boolean
  nums: CallReply<'app/article/articleinfo/selStateNumV2'>
}

type ListPath
  = | 'article/articleinfo/queryPageByUserId'
    | 'project/questioninfo/getUserQuestionListByUserIdQueryPageV2'
    | 'project/questioninfo/getMyQuestionListV2'

/** Loads a list as the signed-in user, if there is one: authors see more of their own posts. */
export const loadAs = <P extends ListPath>(path: P, ...fields: CallArguments<P>) =>
  (isLoggedIn() ? http : httpNoToken).get(path, ...fields)

/** Lets authors edit or delete a post. Returns whether it was deleted. */
export async function editOrDelete(
  name: string,
  edit: (() => unknown) | undefined,
  remove: () => Promise<unknown>,
  { question = name === '回答' ? '确认删除此回答，删除后将无法重新回答？' : `确定删除此${name}？` }: { question?: string } = {},
) {
  const choice = await choose([...edit ? ['编辑'] : [], '删除'])
  if (choice === '编辑')
    void edit?.()
  if (choice !== '删除' || !await ask(question))
    return false
  await remove()
  toast(`${name}已删除`)
  void emit('delRefresh', { msg: `${name}已删除` })
  return true
}

/** Options for `editOrDelete`: warns authors that their deleted question stays visible above the answers of others. */
export const deletionWarning = ({ replyNum }: Pick<Question, 'replyNum'>) => replyNum
  ? { question: '确定删除此提问？别人的回答会留下，上面仍会显示您的问题。不想留下的，请先编辑问题再删除。' }
  : {}

const dayOf = (time: string) => {
  const now = currentTime()
  return time.startsWith(formatDate(now)) ? '今天' : time.startsWith(formatDate(addDays(now, -1))) ? '昨天' : '更早'
}

/**
 * The heading above an entry of a list: 今天 (today), 昨天 (yesterday) or 更早 (earlier) above the first entry of each group.
 * Lists with only older entries have no headings.
 */
export function dayHeading(times: string[], index: number) {
  if (!times[index] || dayOf(times[0]) === '更早')
    return ''
  const day = dayOf(times[index])
  return index === 0 || dayOf(times[index - 1]) !== day ? day : ''
}
