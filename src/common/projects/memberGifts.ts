/** Gifts of which each member can choose one. Prices are in yuan. */
export const memberGifts = [
  { id: 1, name: '15分钟名企导师职业问诊', price: 198, icon: 'i-tabler-message-2-star' },
  { id: 2, name: '环球研学200元代金券', price: 200, icon: 'i-tabler-ticket' },
  { id: 3, name: '全网在线课程任选其一', price: 50, icon: 'i-tabler-player-play' },
  { id: 4, name: '个性求职礼包', price: 20, icon: 'i-tabler-gift' },
  { id: 5, name: 'Velto简历AI点数80点', price: 15, icon: 'i-tabler-bolt' },
]
