import type { Step } from '.'
import { correct } from './correct'

/** For a refused visa, a sample project promised a smaller refund than the user agreement. */
export const change: Step = services => correct(services, 'veltoProject', {
  '项目费扣掉已经付出去的住宿和车票，其余退给你，会给你看凭证。': '离开始还有七天以上，项目费全额退。不足七天，扣掉已经付出去的住宿和车票，会给你看凭证。',
})
