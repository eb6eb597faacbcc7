import type {
  ContinentTemplate,
  EraDimension,
  MapElement,
  RuleOption,
  RuleOptionField,
  WorldLevel,
} from '../../../src/api/records/world.ts'

const splitAtSpaces = (text: string) => text.trim().split(/\s+/)

const dimension = (dim_key: string, dim_name: string, dim_desc: string, names: string): EraDimension => ({
  dim_key,
  dim_name,
  dim_desc,
  options: splitAtSpaces(names).map((option_name, index) => ({
    option_key: `${dim_key}_${index + 1}`,
    option_name,
  })),
})

export const eraDimensions = [
  dimension('epoch', '文明阶段', '人们此刻走到了哪里', '蒙昧初开 城邦林立 王朝鼎盛 蒸汽初鸣 星海远航'),
  dimension('craft', '技术水平', '最好的工匠能造出什么', '石木陶骨 铁器机关 火药风帆 电气机械 人工智能'),
  dimension('rule', '政权形态', '谁说了算', '部族议事 分封诸侯 中央集权 商会共治 无人统治'),
  dimension('order', '社会结构', '', '氏族 世袭贵族 科举入仕 行会 人人平等'),
  dimension('faith', '信仰', '人们向谁许愿', '万物有灵 祖先崇拜 一神独尊 众神并立 不信鬼神'),
  dimension('trade', '经济', '一顿饭用什么来换', '以物易物 铜钱银两 纸钞信用 贡献点'),
  dimension('war', '战争', '上一次战争离现在多远', '从未有过 百年之前 刚刚停火 正在边境 遍地烽火'),
  dimension('lore', '知识', '书在谁的手里', '口耳相传 藏于庙堂 书院讲学 人手一册'),
  dimension('travel', '交通', '去远方要多久', '步行 车马 舟船 铁轨 一步千里'),
  dimension('mood', '时代气质', '多年以后，人们怎样说起它', '欣欣向荣 风雨欲来 废墟重建 醉生梦死 长夜将明'),
]

const fields = (...list: RuleOptionField[]) => JSON.stringify({ fields: list })
const text = (key: string, value = '', placeholder = ''): RuleOptionField => ({
  key,
  type: 'text',
  default: value,
  placeholder,
})
const prose = (key: string, value = '', placeholder = ''): RuleOptionField => ({
  ...text(key, value, placeholder),
  type: 'textarea',
})
const choice = (key: string, options: string, value = ''): RuleOptionField => ({
  key,
  type: 'select',
  default: value,
  options: splitAtSpaces(options),
})

const plain = { is_customizable: 0, fields_json: '' }
const numbered = (options: Omit<RuleOption, 'id'>[]): RuleOption[] =>
  options.map((option, index) => ({ id: index + 1, ...option }))

const powerSources = numbered([
  { name: '无特殊力量', icon: '🚫', ...plain },
  {
    name: '灵气修炼',
    icon: '🌿',
    is_customizable: 1,
    fields_json: fields(
      text('力量来源', '天地灵气', '它从哪里来'),
      choice('觉醒方式', '天生 拜师 机缘 血脉'),
      prose('运行规则', '吐纳入体，循经而行，聚于丹田。', '它怎样运行，又有什么做不到'),
    ),
  },
  {
    name: '元素魔法',
    icon: '🔥',
    is_customizable: 1,
    fields_json: fields(
      choice('主导元素', '火 水 风 土 雷', '火'),
      text('施法媒介', '', '如：法杖、咒文、手势'),
      prose('元素相克', '', '谁克制谁'),
    ),
  },
  {
    name: '血脉异能',
    icon: '🩸',
    is_customizable: 1,
    fields_json: fields(text('血脉名称', '', '如：逐日氏'), prose('遗传规律', '隔代显现，双生必失其一。')),
  },
  { name: '体魄武道', icon: '🥋', ...plain },
  { name: '香火神力', icon: '🕯️', fields_json: fields(text('供奉对象'), prose('愿力去向')) },
  { name: '灯火契约', icon: '🏮', is_customizable: 1, fields_json: '{"fields": [{"key": "契约' },
])

const level = (name: string, desc: string, features: string): WorldLevel => ({ name, desc, features })

const powerLevels = numbered([
  { name: '无等级体系', ...plain, default_levels_json: '[]' },
  {
    name: '修真九境',
    is_customizable: 1,
    fields_json: fields(
      prose('体系概述', '以身为炉，以天地为薪，九境层层相扣，一境一重天，前三境炼体，后六境炼心。'),
      prose('提升方式', '闭关参悟，渡过雷劫方可晋升。'),
      prose('等级间差距', '差一境如隔一江。'),
    ),
    default_levels_json: JSON.stringify([
      level('练气', '引气入体', '目力过人，寒暑不侵'),
      level('筑基', '立道之根基', '可御器飞行'),
      level('金丹', '气凝成丹', '寿五百载'),
      level('元婴', '丹破婴生', '神魂可离体'),
    ]),
  },
  {
    name: '魔法位阶',
    is_customizable: 1,
    fields_json: fields(prose('体系概述', '学徒、法师与贤者。'), prose('提升方式', '通过塔中试炼。')),
    default_levels_json: JSON.stringify([
      level('学徒', '能点亮一盏灯', '一次只记得住一道咒文'),
      level('法师', '能点亮一条街', '有自己的塔'),
    ]),
  },
  { name: '江湖排名', is_customizable: 1, fields_json: '', default_levels_json: '[]' },
])

const powerLimits = numbered([
  { name: '无限制条件', icon: '♾️', ...plain },
  {
    name: '消耗寿元',
    icon: '⏳',
    is_customizable: 1,
    fields_json: fields(
      text('折损方式', '每次施展折寿一日'),
      choice('可否弥补', '不可弥补 丹药可补 他人可代'),
    ),
  },
  {
    name: '等价交换',
    icon: '⚖️',
    is_customizable: 1,
    fields_json: fields(prose('交换之物', '', '得到什么，就要失去什么')),
  },
  { name: '昼夜有别', icon: '🌙', ...plain },
])

const named = (names: string) => numbered(splitAtSpaces(names).map((name) => ({ name })))

export const worldOptions = {
  world_types: named('东方玄幻 西方奇幻 现代都市 星际科幻'),
  map_styles: [
    { id: 1, name: '古风水墨 留白写意', icon: '🖌️' },
    { id: 2, name: '航海羊皮纸 手绘罗盘', icon: '🧭' },
    { id: 3, name: '暗黑哥特 铜版蚀刻', icon: '🦇' },
    { id: 4, name: '童话绘本 柔和水彩', icon: '🎨' },
  ],
  power_sources: powerSources,
  power_levels: powerLevels,
  power_limits: powerLimits,
  continents: named('单一大陆 多块大陆'),
  climates: named('温和湿润 干燥炎热 终年积雪'),
  terrains: named('平原 山地 海岛'),
  domains: named('人间 秘境'),
}

const shape = (name: string, icon: string, width = 300, height = 200): Omit<ContinentTemplate, 'id'> => ({
  name,
  icon,
  default_width: width,
  default_height: height,
  grid_rows: 6,
  grid_cols: 8,
})

export const continentTemplates: ContinentTemplate[] = [
  shape('广袤大陆', '🏔️'),
  shape('双子大陆', '🪞'),
  shape('南北大陆', '🧭'),
  shape('东西大陆', '🌗'),
  shape('环形大陆', '⭕', 260, 260),
  shape('内海大陆', '🌊'),
  shape('月牙大陆', '🌙', 240, 200),
  shape('十字大陆', '✚', 240, 240),
  shape('碎片大陆', '🧩'),
  shape('群岛', '🏝️', 320, 180),
  shape('半岛', '🦶', 200, 160),
  shape('火山大陆', '🌋', 260, 200),
].map((template, index) => ({ id: index + 1, ...template }))

const elementsOf = (category: string | undefined, names: string) =>
  splitAtSpaces(names).map((pair) => {
    const [icon = '', name = ''] = pair.split('/')
    return { name, icon, category }
  })

export const mapElements: MapElement[] = [
  ...elementsOf('water', '🏞️/河流 💧/湖泊 🌊/瀑布 ♨️/温泉 🐸/沼泽'),
  ...elementsOf('terrain', '⛰️/山脉 🏜️/荒漠 🌋/火山 🕳️/峡谷 🧊/冰原'),
  ...elementsOf('nature', '🌲/森林 🎋/竹海 🌾/麦田 🌸/花谷 🍄/菌林'),
  ...elementsOf('structure', '🏯/王城 🛕/古庙 🏘️/村落 🗼/灯塔 ⛩️/关隘'),
  ...elementsOf('modern', '🏙️/都市 🏭/工厂 🚉/车站 🏥/医院'),
  ...elementsOf('special', '🐉/龙巢 🌀/传送阵 ⚔️/古战场'),
  // The service may send an element of the map without a category. The app lists such an element under `special`.
  ...elementsOf(undefined, '🚪/无名之门'),
].map((element, index) => ({ id: index + 1, ...element }))
