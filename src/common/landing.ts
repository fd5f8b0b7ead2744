import { marked } from '@domain/marked'
import texts from './landing.md?raw'

const pages = marked(texts, '#', '+ > * ? = !')
/** The same, with what stands behind each argument below it. */
const withMore = marked(texts, '# +', '>')

/** What invites to each, as a picture. */
export const landingIcons: Record<string, string | undefined> = {
  appointment: 'i-tabler-headphones',
  offer: 'i-tabler-phone-call',
  overseas: 'i-tabler-plane-arrival',
  promoter: 'i-tabler-speakerphone',
  ambassador: 'i-tabler-school',
  tutorTeam: 'i-tabler-message-2-star',
  university: 'i-tabler-building-bank',
}

/** What a landing page says: headline, arguments, steps, questions, ready lines and small print. */
export function landing(key: string) {
  const place = pages.findIndex(({ fields }) => fields[0] === key)
  const { fields: [, headline], text, below } = pages[place]
  const lines = (mark: string) => below(mark).map(({ fields }) => fields[0])
  return {
    headline,
    text,
    reasons: withMore[place].below('+').map(({ fields: [name, text], below }) => ({ name, text, more: below('>').map(({ fields }) => fields[0]) })),
    steps: lines('*'),
    lines: lines('='),
    questions: below('?').map(({ fields: [question, answer] }) => ({ question, answer })),
    note: lines('!').join(''),
  }
}
