const overviews = [
  '渡口、关隘和驿站比国都更古老，人们用走过的路给自己起名字。',
  '岛屿没有固定的位置，航海的人只相信星星和彼此。',
  '废墟上先长出的是集市，后来才有了法律。',
]
const rules = [
  '每个人一生可以点一盏灯，灯在，誓言就在。灯灭以后，他说过的话会从所有人的记忆里褪色。',
  '潮水带走的东西会在第七天归还，只有名字例外。',
  '钟声响起时不许说谎，因此这里的人都学会了沉默。',
]
const geographies = [
  '四块大陆隔海相望。北岸多雾，渡口彻夜亮灯；南岸多雨，楼阁都朝着江开窗。中间的海峡每月只有三天可以通航。',
  '雪山以西是盐湖和古道，以东是不肯下雨的平原。地图上空白的地方，住着不愿被画下来的人。',
]
const times = [
  '旧王去世已经十二年，王座空着，没有人愿意坐上去。驿丞仍按时点卯，信使仍按时出发，仿佛什么都没有发生。',
  '最后一场战争结束在所有人出生以前，但每个村子都还留着一扇朝东的门。',
]

/** Returns the full description of a world, which its page shows. Lists show only the first sentence. */
export function fullTextOf({ id, name, description }: { id: number; name: string; description: string }) {
  const choose = (texts: string[]) => texts[id % texts.length]
  const sections = {
    世界名称: name,
    世界概览: description + choose(overviews),
    规则体系: choose(rules),
    地理状态: choose(geographies),
    时代背景: choose(times),
  }
  return Object.entries(sections)
    .map(([label, text]) => `【${label}】\n${text}`)
    .join('\n\n')
}
