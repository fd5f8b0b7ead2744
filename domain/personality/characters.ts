/** The sixteen MBTI types. */
export default [
  { id: 'ENFJ', name: '主人公' },
  { id: 'ENFP', name: '竞选者' },
  { id: 'ENTJ', name: '指挥官' },
  { id: 'ENTP', name: '辩论家' },
  { id: 'ESFJ', name: '协调者' },
  { id: 'ESFP', name: '表演者' },
  { id: 'ESTJ', name: '总经理' },
  { id: 'ESTP', name: '企业家' },
  { id: 'INFJ', name: '提倡者' },
  { id: 'INFP', name: '调停者' },
  { id: 'INTJ', name: '建筑师' },
  { id: 'INTP', name: '逻辑学家' },
  { id: 'ISFJ', name: '守卫者' },
  { id: 'ISFP', name: '创作者' },
  { id: 'ISTJ', name: '检查者' },
  { id: 'ISTP', name: '手艺者' },
]
