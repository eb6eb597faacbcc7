import { pick } from '../../core/seeding.ts'

const lines = (text: string) =>
  text
    .trim()
    .split('\n')
    .map((line) => line.trim())

/** The history of the first chat. Each line holds a message of the user and the character's reply. */
export const firstChatTurns = lines(`
  你每天都在这里吗？ | *他没有抬头* 「灯在哪里，我就在哪里。」
  上岸坐坐？ | 「岸上的椅子都有主人。」 *他把篙横在膝上*
  船票多少钱？ | 「一个故事。」 *他想了想* 「短的也行。」
  我没有故事。 | 「那就先欠着。」
  下雨了。 | *他把蓑衣推过来一半* 「淋湿的人不算客人，算自己人。」
  你不冷吗？ | 「冷是岸上的说法。」
  灯油够用吗？ | *他晃了晃灯盏，听了一会儿* 「够到天亮。」
  对岸是什么地方？ | 「你昨天问过了。」 *他停了停* 「对岸也问过你。」
  有人等你吗？ | *桨声慢下来* 「有人在等，等的是不是我，不知道。」
  那封信你寄了没有？ | 「寄了。」 *他摸了摸衣襟，那里有纸的声音*
  你会唱歌吗？ | 「会半首。另外半首在别人那里。」
  今天客人多吗？ | 「两个。一个要过江，一个只是来看水。」
  我像哪一个？ | *他第一次笑了* 「你像来还东西的。」
  镇上在找你。 | 「让他们找。找人的时候，灯都点得亮些。」
  你怕什么？ | *他看着水面* 「怕有人把灯吹灭，又不说为什么。」
  我带了糖。 | 「放船头吧。」 *过了一会儿，纸包少了一颗*
  几点了？ | 「潮水说四更。」
  你信命吗？ | 「我信水位。」
  明天还开船吗？ | 「明天是明天的船。」 *他系紧了缆绳*
  教我撑船吧。 | *他把篙递过来* 「先学会站着不说话。」
  我要走了。 | 「走的人都这么说。」 *他把灯举高了些，照你脚下的路*`).map((line) => line.split(' | '))

const greetings = lines(`
  *灯影晃了一下，有人从暗处抬起头* 「你来了。坐，船还要等一会儿。」
  *门没有关，里面的人正在擦一只旧杯子* 「找我的？先喝口水。」
  「别站在风口说话。」 *一把伞递了过来，伞下空着一半*`)

const replies = lines(`
  *他把灯挑亮了些，照见你湿透的袖口* 「这么晚，还要过江？」
  *桨停在水里，很久没有动* 「它认得回来的路。」 *他接过灯，挂在船头，侧身让出半条船*
  「你说的这件事，我听过另一个讲法。」 *风从窗缝里进来，纸页翻了一张*
  *沉默了一会儿，像在数远处的钟声* 「再说一遍。慢一点。」
  「好。」 *只说了一个字，嘴角却没有收住*`)

const suggestions = [
  '坐到他对面',
  '这灯是谁的？',
  '我陪你守到天亮',
  '把伞递过去',
  '再讲一个吧',
  '你还记得我吗？',
]

export const greetingOf = (character: number) => pick(greetings, character)
export const replyAt = (turn: number) => pick(replies, turn)
export const replyInsteadOf = (reply: string) => pick(replies, replies.indexOf(reply) + 1)
export const suggestionsAt = (turn: number) => [0, 1, 2].map((place) => pick(suggestions, turn * 3 + place))
