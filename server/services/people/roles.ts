import type { Provides, Services } from '..'
import type { DeskQueue } from '../desk'
import { asSentence } from '../desk'

declare module '..' {
  interface Services { roles: Roles }
}

export const provides: Provides = { roles: services => new Roles(services) }

/** A tutor, promoter or other partner. Sample records have no account, and so no `userId`. */
interface Holder { id: number, userId?: number }

interface Role<Who extends Holder> extends Pick<DeskQueue, 'title' | 'inputs'> {
  /** Finds all current holders of the role, or one by id. A search by account may also find former holders. */
  holders: (filter: Partial<Holder>, limit?: { limit: number }) => Who[]
  nameOf: (holder: Who) => string
  /**
   * `choice` is the label of the button by which the staff end the role. `end` does so, and returns the message to the
   * holder.
   */
  choice: string
  end: (holder: Who, answers: Record<string, string>) => { title: string, text: string, page?: string }
}

/** Lists tutors, promoters and other partners on the staff's page /desk, where the staff can end their roles. */
export class Roles {
  constructor(private services: Pick<Services, 'desk' | 'messages' | 'userLabels' | 'users'>) {}

  list<Who extends Holder>({ title, inputs, holders, nameOf, choice, end }: Role<Who>) {
    const { desk, messages, userLabels, users } = this.services
    desk.queues.push({
      title,
      inputs,
      choices: [choice],
      lookup: `${title}的手机号或邮箱`,
      remark: '原因，对方会看到',
      ifFinal: true,
      ifAnytime: true,
      waiting: (byId, limit, search) =>
        holders({ ...byId, ...search && { userId: users.ownerOf(search)?.id ?? 0 } }, limit).map(holder => ({
          id: holder.id,
          title: nameOf(holder),
          details: holder.userId ? userLabels.of(holder.userId) : '',
          isReadOnly: !holders({ id: holder.id }).length,
        })),
      decide(id, _choice, reason, answers = {}) {
        const [holder] = holders({ id })
        const message = end(holder, answers)
        if (holder.userId)
          messages.notify(holder.userId, message.title, asSentence(reason) + message.text, message.page)
      },
    })
  }
}
