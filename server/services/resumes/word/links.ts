import type { TextRun } from 'docx'
import { ExternalHyperlink } from 'docx'
import { clean } from './units'

/** A text with what it leads to. For an address that is none, some programs give up on the whole file. */
export function linked(run: TextRun, link = '') {
  const address = clean(link)
  return URL.canParse(address) ? new ExternalHyperlink({ link: address, children: [run] }) : run
}
