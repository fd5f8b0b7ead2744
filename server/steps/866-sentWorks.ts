import type { Stored } from '@domain/records'
import type { Step } from '.'

declare module '../store' {
  interface Kinds { creation: Stored & { userId: number, url: string, prize: string } }
}

/** Works for the monthly prizes come to the service now, and so do those that still wait. */
export const change: Step = ({ store, users }) => {
  for (const { userId: askerId, url } of store.records('creation').find({ prize: '' })) {
    const { tel, email } = users.get(askerId) ?? {}
    store.records('supportMessage').insert({ askerId, content: `创作有奖，作品链接：${url}`, contact: tel || email || '', answered: 0 })
  }
}
