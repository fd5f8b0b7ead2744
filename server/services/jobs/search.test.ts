import type { PositionFacts } from '@domain/jobs/positionSearch'
import { expect, it } from 'vitest'
import { searchPositions } from './search'

const position = (jobThree: string, workCity: string, jobType: number, mentioned = ''): PositionFacts => {
  const name = jobThree.toLowerCase()
  return { jobThree, workCity, jobType, name, words: `${name} ${workCity} ${mentioned}`, text: '' } as PositionFacts
}
const positions = {
  nurse: position('护士', '成都', 1),
  nurseElsewhere: position('护士', '长沙', 4),
  accountant: position('会计', '武汉', 1, '成都护士学校'),
  bookkeeper: position('代账会计', '成都', 3),
  intern: position('财务实习生', '成都', 2),
  lawyer: position('实习律师', '北京', 4),
  developer: position('Java开发工程师', '深圳', 1),
  designer: position('UI设计师', '深圳', 1, '程序员社区'),
  cashier: position('收银员', '成都', 3),
  recruiter: position('招聘专员', '成都', 1),
  engineer: position('自动化工程师', '昆明', 1),
  cook: position('厨师', '成都', 1),
  analyst: position('行业研究员', '上海', 1),
  canteenCook: position('厨师', '苏州', 1, '工厂食堂'),
  guard: { ...position('保安员', '重庆', 1), industryName: '中小学教育' },
}

it.each<[string, (keyof typeof positions)[]]>([
  ['护士招聘', ['nurse', 'nurseElsewhere', 'accountant']],
  ['想找份护士的活', ['nurse', 'nurseElsewhere', 'accountant']],
  ['成都护士', ['nurse', 'accountant']],
  ['兼职会计', ['bookkeeper']],
  ['成都 会计', ['accountant', 'bookkeeper', 'intern']],
  ['成都市找财务实习', ['intern']],
  ['应届毕业生', ['nurseElsewhere', 'lawyer']],
  ['实习律师', ['lawyer']],
  ['程序员', ['developer', 'designer']],
  ['导购', ['cashier']],
  ['Equity Research Analyst', ['analyst']],
  ['Accountant intern', ['intern']],
  ['招聘实习', ['recruiter']],
  ['招聘', ['recruiter']],
  ['学校', ['accountant', 'guard']],
  ['食堂', ['canteenCook', 'cook']],
  ['化工', []],
  ['研究员', ['analyst']],
  ['历史研究员', []],
  ['宇航员', []],
])('a search for %s finds %j in this order', (text, wanted) => {
  const names = new Map(Object.entries(positions).map(([name, position]) => [position, name]))
  expect(searchPositions(text, [...names.keys()]).positions.map(position => names.get(position))).toEqual(wanted)
})
