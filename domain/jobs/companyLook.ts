import type { CompanyEntity } from '../records'

const colours = ['#3F6BF5', '#C93A27', '#1B7F57', '#8A5A00', '#6A4FE0', '#0B7285', '#A61E6B', '#475569']

/** The background colour of the placeholder for a missing logo. */
export const logoColour = (name: string) =>
  colours[[...name].reduce((sum, letter) => sum + letter.codePointAt(0)!, 0) % colours.length]

export const companyShortName = (company?: CompanyEntity) => company?.companyNickName || company?.companyName || '企'
