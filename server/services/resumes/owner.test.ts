import { expect, it } from 'vitest'
import { createServices } from '..'
import { newSource } from './owner'
import { emptySource } from './resumes'
import { inLanguage, translated } from './translation'

it('a new resume is about its owner, though a friend\'s was the last to be imported', () => {
  const { resumes, users } = createServices()
  const user = users.create({ tel: '13800000000', userName: '宋佳怡', userEnglishName: 'Joy Song' })
  const add = (name: string, schoolName: string) =>
    resumes.create(user, { ...emptySource(0), basic: { name, headImg: `${name}.png` }, info: { education: [{ schoolName }] } })
  const own = add('宋佳怡', '武汉大学')
  add('李四', '厦门大学')
  const { basic, info } = newSource(0, user, { users, resumes })
  expect([basic.name, basic.headImg, info.education![0].schoolName]).toEqual(['宋佳怡', '宋佳怡.png', '武汉大学'])
  expect(translated(resumes.whole(own), resumes.basic(own.id), 1, user).basic.name).toBe('Joy Song')
})

it.each([
  ['用户运营实习生', 'User Operations Intern'],
  ['前端开发实习生', 'Front-End Development Intern'],
])('%s is %s in the other language, and back', (chinese, english) => {
  expect(inLanguage({ jobName: chinese }, 1).jobName).toBe(english)
  expect(inLanguage({ jobName: english }, 0).jobName).toBe(chinese)
})

it('cities have the names that the world knows, and are found by either', () => {
  expect(inLanguage({ city: '乌鲁木齐' }, 1).city).toBe('Urumqi')
  expect(['Urumqi', 'Wulumuqi'].map(city => inLanguage({ city }, 0).city)).toEqual(['乌鲁木齐', '乌鲁木齐'])
})
