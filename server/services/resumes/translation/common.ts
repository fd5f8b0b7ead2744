import certificates from './certificates.tsv?raw'
import languages from './languages.tsv?raw'
import roles from './roles.tsv?raw'
import studies from './studies.tsv?raw'
import { namePairs } from './words'

/** Names that are frequent in resumes and in no table of schools or jobs. */
export const commonNames = () => [roles, studies, languages, certificates].flatMap(namePairs)
