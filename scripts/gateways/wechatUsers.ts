export interface Person { openid: string, unionid?: string, nickname: string, hasPicture?: boolean }

/**
 * The simulated WeChat users. The last user has no `unionid`: WeChat only sends that id to official accounts that
 * are linked to its open platform.
 */
export const people: Person[] = [
  { openid: 'oVt3U6f1mXnQb8RkLw2ZcYpHsD01', unionid: 'oK9xT5tRw4nVb7QmZs2YdLpJfC01', nickname: '林小满', hasPicture: true },
  { openid: 'oVt3U6f1mXnQb8RkLw2ZcYpHsD02', unionid: 'oK9xT5tRw4nVb7QmZs2YdLpJfC02', nickname: '周知行' },
  { openid: 'oVt3U6f1mXnQb8RkLw2ZcYpHsD03', nickname: '许愿🌟' },
]

export const personOf = (openid?: string) => people.find(person => person.openid === openid)
