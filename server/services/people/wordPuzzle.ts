import { randomInt } from 'node:crypto'

/** The words of the puzzle, by kind. Each word clearly belongs to a single kind. */
const kinds: Record<string, string> = {
  动物: '松鼠 老虎 兔子 骆驼 青蛙 企鹅 海豚 大象 猴子 狐狸 乌龟 蝴蝶 喜鹊 斑马 刺猬 长颈鹿',
  水果: '苹果 香蕉 葡萄 西瓜 草莓 荔枝 桃子 菠萝 芒果 柚子 樱桃 石榴 橘子 猕猴桃 枇杷 哈密瓜',
  衣服: '衬衫 毛衣 外套 裙子 羽绒服 牛仔裤 睡衣 背心 短裤 旗袍 大衣 西装 风衣 棉袄 长裤 校服',
  交通工具: '汽车 火车 飞机 地铁 轮船 自行车 公交车 摩托车 出租车 高铁 直升机 帆船 卡车 电车 三轮车 渡轮',
  乐器: '钢琴 吉他 小提琴 二胡 古筝 笛子 琵琶 唢呐 口琴 萨克斯 大提琴 手风琴 长号 竖琴 葫芦丝 架子鼓',
  家具: '桌子 椅子 沙发 衣柜 书架 双人床 茶几 板凳 鞋柜 书桌 五斗柜 床头柜 梳妆台 摇椅 餐桌 橱柜',
  文具: '铅笔 橡皮 直尺 钢笔 圆规 订书机 作业本 胶水 毛笔 蜡笔 修正带 卷笔刀 文件夹 粉笔 砚台 量角器',
  天气: '下雨 刮风 下雪 打雷 起雾 冰雹 晴天 阴天 台风 霜冻 雷阵雨 沙尘暴 多云 闪电 毛毛雨 暴雪',
  身体部位: '眼睛 耳朵 鼻子 嘴巴 膝盖 手指 肩膀 额头 脚跟 眉毛 胳膊 后背 脖子 牙齿 肚子 下巴',
  职业: '医生 老师 司机 厨师 警察 护士 律师 记者 农民 画家 演员 会计 理发师 消防员 飞行员 木匠',
}

/** Random items in random order. */
function draw<Thing>(things: readonly Thing[], count: number) {
  const remaining = [...things]
  return Array.from({ length: count }, () => remaining.splice(randomInt(remaining.length), 1)[0])
}

/** Nine words, two to four of which are of the kind that is asked for. Random attempts succeed once in 246 times. */
export function wordPuzzle() {
  const [kind, ...others] = draw(Object.keys(kinds), 6)
  const wanted = draw(kinds[kind].split(' '), randomInt(2, 5))
  const rest = draw(others.flatMap(other => kinds[other].split(' ')), 9 - wanted.length)
  return { kind, wanted, words: draw([...wanted, ...rest], 9) }
}
