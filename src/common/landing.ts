import { parseOutline } from '@domain/outline'
import texts from './landing.md?raw'

const pages = parseOutline(texts, '#', '+ > * ? = !')
/** The texts of the landing pages, parsed so that each argument (a line with +) contains its details (lines with >). */
const pagesWithDetails = parseOutline(texts, '# +', '>')

/** The icon of each landing page. */
export const landingIcons: Record<string, string | undefined> = {
  appointment: 'i-tabler-headphones',
  offer: 'i-tabler-phone-call',
  overseas: 'i-tabler-plane-arrival',
  promoter: 'i-tabler-speakerphone',
  ambassador: 'i-tabler-school',
  tutorTeam: 'i-tabler-message-2-star',
  university: 'i-tabler-building-bank',
}

/** The texts of a landing page. `lines` are sentences that the user can copy, `note` is the small print. */
export function landingTexts(key: string) {
  const index = pages.findIndex(({ fields }) => fields[0] === key)
  const { fields: [, headline], text, below } = pages[index]
  const lines = (mark: string) => below(mark).map(({ fields }) => fields[0])
  return {
    headline,
    text,
    reasons: pagesWithDetails[index].below('+').map(({ fields: [name, text], below }) => ({ name, text, more: below('>').map(({ fields }) => fields[0]) })),
    steps: lines('*'),
    lines: lines('='),
    questions: below('?').map(({ fields: [question, answer] }) => ({ question, answer })),
    note: lines('!').join(''),
  }
}
