import type { Provides, Services } from '..'
import type { Queue } from '../desk'
import { asSentence } from '../desk'
import { reachable } from './names'

declare module '..' {
  interface Services { roles: Roles }
}

export const provides: Provides = { roles: services => new Roles(services) }

/** Whoever works with the house. Samples have no account. */
interface Holder { id: number, userId?: number }

interface Role<Who extends Holder> extends Pick<Queue, 'title' | 'asks'> {
  /** All that have it, or only those of one id or account, where a former one may be told, too. */
  holders: (one: Partial<Holder>, first?: { limit: number }) => Who[]
  nameOf: (holder: Who) => string
  /** How the staff end it, and what happens then: it answers what the holder hears, after the reason, and its page. */
  choice: string
  end: (holder: Who, answers: Record<string, string>) => { title: string, text: string, page?: string }
}

/** Everybody who works with the house stands in a list at /desk, where the staff can end that at any time. */
export class Roles {
  constructor(private services: Pick<Services, 'desk' | 'messages' | 'users'>) {}

  list<Who extends Holder>({ title, asks, holders, nameOf, choice, end }: Role<Who>) {
    const { desk, messages, users } = this.services
    desk.queues.push({
      title,
      asks,
      choices: [choice],
      lookup: `${title}的手机号或邮箱`,
      remark: '原因，对方会看到',
      ifFinal: true,
      ifAnytime: true,
      waiting: (one, first, sought) =>
        holders({ ...one, ...sought && { userId: users.ownerOf(sought)?.id ?? 0 } }, first).map(holder => ({
          id: holder.id,
          title: nameOf(holder),
          details: holder.userId ? reachable(users.get(holder.userId)) : '',
          isOver: !holders({ id: holder.id }).length,
        })),
      decide(id, _choice, reason, answers = {}) {
        const [holder] = holders({ id })
        const told = end(holder, answers)
        if (holder.userId)
          messages.notify(holder.userId, told.title, asSentence(reason) + told.text, told.page)
      },
    })
  }
}
