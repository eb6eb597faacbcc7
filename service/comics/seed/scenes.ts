import { addRow, type Table } from '../../core/rows.ts'
import type { ComicSceneRow } from '../rows.ts'

/** The example scenes with their descriptions. An indented scene is a part of the one above it. */
const sceneLines = `
北渡口|石阶伸进江里，最下面三级长满青苔
  灯棚|八盏灯挂成一排，最末一盏总是先灭
    第七盏灯下|灯座底下压着一枚缺口的铜钱
    第八盏灯下|只剩一只空钩子，铁锈是新的
  船家的小屋|墙上挂着蓑衣，门从来不锁
  石阶尽头|水退到这里就不再退
听雨楼|临江的三层木楼，窗全都朝着北岸
  一楼戏台|幕布洗得发白，锣鼓收在箱里
  二楼雅座|靠窗的茶便宜两文
    靠窗的位子|桌面上有人用茶水写过字
    屏风后面|只坐得下一个不想被看见的人
  账房|算盘压着一本没有封面的账册
  后厨|灶上的水总是温的
旧王城|城墙还在，王座上长了一棵石榴树
  驿站|院子里每天照旧点卯
    东厢房|两副碗筷，一副落满了灰
  钟楼|钟声有时会多出一下
    敲钟人的台阶|磨得最深的是第九级
  城门|入夜以后只开半扇
窄巷|地图上没有它，巷口卖糖人
  糖人摊|竹签插在稻草上，一个没有脸
  死胡同|墙上留着一扇画出来的门
江心洲|退潮时才露出来的一片红沙
  沉船|桅杆朝着南岸
  守灯人的坟|没有碑，只有一盏不灭的灯`
  .trim()
  .split('\n')

/**
 * Adds the 25 example scenes to a comic. They form a tree with three levels, such as a ferry landing, a shed on it,
 * and a spot in that shed.
 */
export function addScenes(table: Table<ComicSceneRow>, project_id: number) {
  const parents: number[] = []
  sceneLines.forEach((line, index) => {
    const [name, description] = line.trim().split('|')
    const level = line.search(/\S/) / 2
    const { id } = addRow<ComicSceneRow>(table, {
      project_id,
      name,
      parent_id: parents[level - 1] ?? 0,
      scene_type: level + 1,
      sort_order: index + 1,
      scene_place: level ? '' : `${name}，江边`,
      scene_environment: description,
      scene_lighting: '灯火昏黄，四周是冷色的夜',
      scene_atmosphere: '安静、潮湿、像有人刚刚离开',
      scene_details: '木头和石头都被水汽浸得发暗',
      description,
    })
    parents[level] = id
  })
}
