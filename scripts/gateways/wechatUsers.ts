export interface Person { openid: string, unionid?: string, nickname: string, hasPicture?: boolean }

/**
 * The simulated WeChat users. The last one has no `unionid`, as accounts only get it if they are linked to the open
 * platform.
 */
export const people: Person[] = [
  { openid: 'oVt3U6f1mXnQb8RkLw2ZcYpHsD01', unionid: 'oK9xT5tRw4nVb7QmZs2YdLpJfC01', nickname: '林小满', hasPicture: true },
  { openid: 'oVt3U6f1mXnQb8RkLw2ZcYpHsD02', unionid: 'oK9xT5tRw4nVb7QmZs2YdLpJfC02', nickname: '周知行' },
  { openid: 'oVt3U6f1mXnQb8RkLw2ZcYpHsD03', nickname: '许愿🌟' },
]

export const personOf = (openid?: string) => people.find(person => person.openid === openid)
