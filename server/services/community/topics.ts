import type { StoredTopic } from '@domain/records'
import type { Provides } from '..'
import type { Records, Store } from '../../store'
import { firstTopics, longestTopic } from '@domain/community/writing'
import { Containing } from '../../store'

declare module '../../store' {
  interface Kinds {
    subject: StoredTopic
  }
}

declare module '..' {
  interface Services { topics: Topics }
}

export const provides: Provides = { topics: ({ store }) => new Topics(store) }

/** The topics of posts, which users can choose or add. */
export class Topics {
  readonly records: Records<StoredTopic>

  constructor(private store: Store) {
    this.records = store.records('subject')
  }

  hot() {
    const used = this.records.find({}, { by: 'uses', latestFirst: true, limit: 12 })
    const missing = firstTopics.filter(name => !used.some(topic => topic.name === name))
    return [...used, ...missing.map((name, index) => ({ id: -1 - index, name }))]
      .slice(0, 12)
      .map(({ id, name }) => ({ id, name }))
  }

  search(keyword: string) {
    return keyword.trim()
      ? this.records
          .find({ name: new Containing(keyword) }, { by: 'uses', latestFirst: true, limit: 20 })
          .map(({ id, name }) => ({ id, name }))
      : []
  }

  /** The topics that were sent, shortened and without duplicates. */
  chosen(sent: string[], most: number) {
    const names = sent.map(name => [...name].slice(0, longestTopic).join('')).filter(Boolean)
    return [...new Set(names)].slice(0, most)
  }

  /** Adds topics to the list that others can choose from. */
  add(names: string[]) {
    names.filter(name => !this.records.count({ name })).forEach(name => this.records.insert({ name, uses: 0 }))
  }

  /** Removes the topics of a rejected post from the list for other users, unless a published post has them. */
  drop(names: string[]) {
    // Status 1 means "published" for articles as well as for questions.
    const isElsewhere = (name: string) => (['articleInfo', 'questionInfo'] as const).some(kind =>
      this.store.records(kind).count({ status: 1, topics: new Containing(JSON.stringify(name)) as never }))
    this.records.remove({ name: names.filter(name => !isElsewhere(name)) })
  }

  /** Counts one more use for each topic, and adds new topics. */
  countUses(names: string[]) {
    const existing = new Map(this.records.find({ name: [...new Set(names)] }).map(topic => [topic.name, topic]))
    for (const name of new Set(names)) {
      const uses = names.filter(other => other === name).length
      const before = existing.get(name)
      if (before)
        this.records.update(before.id, { uses: before.uses + uses })
      else
        this.records.insert({ name, uses })
    }
  }
}
