import { majorNamed } from '@domain/tables/majors'

/** Colleges, universities and graduate schools have names of their own for the same field. */
const aliases: Record<string, string> = {
  中国史: '历史',
  控制: '自动化',
  信息与通信: '电子信息',
  化工与制药: '化学',
  应用经济: '经济',
  理论经济: '经济',
  金融: '经济',
  财务会计: '工商管理',
}
const fieldOf = (name: string) => {
  const field = name.replace(/(?<!科学|工程|技术|[学类与])(?:科学|工程|技术|[学类与])+$/, '')
  return aliases[field] ?? field
}

const usual = /工程|技术|管理|科学|教育|应用|设计|专业|学/g
const sharesWord = (one: string, other: string) => {
  const [a, b] = [one, other].map(name => name.replace(usual, ''))
  return [...a].some((_, place) => a.length > place + 1 && b.includes(a.slice(place, place + 2)))
}

/** Whether somebody who has gone from one major to another has stayed in their field: 中国史 is studied after 历史学. */
export function isSameField(one: string, other: string) {
  const [a, b] = [majorNamed(one), majorNamed(other)]
  // What no table knows, as 幼师 at a vocational school, is no proof of a change.
  if (!a || !b || sharesWord(one, other))
    return true
  return fieldOf(a.class) === fieldOf(b.class)
    // A professional degree is known by its category alone.
    || (a.category === b.category && [a, b].some(major => major.class === '专业学位'))
}
