import { badgesOf } from '@domain/resumes/paper/university'
import { schools } from '@domain/tables/schools'

/** Our own crests for a school, as many as there are files of them. */
export function badgesFor(schoolName: string) {
  const school = schools.find(({ name, level }) => name === schoolName && level === '本科')
  return school ? badgesOf(school) : []
}
