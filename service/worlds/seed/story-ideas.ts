/** Returns the plan for a story, as AI writes it after a meeting of characters. `hero` is the main character. */
export const composeQuest = (hero: string, world: string, isForWomen: boolean) =>
  isForWomen
    ? {
        background: `${world}的雨季提前了半个月。${hero}在渡口收到一封没有落款的信，信上只写着三年前那个人的小名。`,
        direction: `${hero}沿着信里的线索回到旧城，一边查清当年的失约，一边决定要不要原谅。`,
        emotional_arc: '从戒备到试探，再到雨停那天的坦白',
        opening_hook: '信是湿的，可那天没有下雨。',
        key_nodes: [
          { name: '无名来信', desc: `${hero}认出信纸的产地，决定连夜过江。` },
          { name: '旧城重逢', desc: '两个人隔着一张茶桌，谁也没有先开口。' },
          { name: '雨停之前', desc: '真相只剩最后一页，而撕掉它的人就在身边。' },
        ],
        crisis: ['寄信的人早已不在', '婚约会在月底生效', '旧城的桥只通到今夜'],
      }
    : {
        background: `${world}北岸的灯一夜之间灭了七盏。守灯人都说没看见有人来过，只有${hero}记得，那一晚潮水退得太早。`,
        direction: `${hero}要在第八盏灯熄灭之前，找出是谁在用灯火记账。`,
        emotional_arc: '从独自硬撑到敢把后背交给同伴',
        opening_hook: '第八盏灯亮着，灯下却没有影子。',
        key_nodes: [
          { name: '七灯俱灭', desc: `${hero}在灯座下找到一枚不属于这个时代的铜钱。` },
          { name: '账本现世', desc: '每灭一盏灯，账上就少一个人的名字。' },
          { name: '潮退之夜', desc: '所有人的秘密都摊在露出的石阶上。' },
        ],
        crisis: ['同伴里有人替对方点过灯', '潮水只再退一次', '账上的下一个名字是自己'],
      }

const bonds = [
  ['旧识', '一起守过三年渡口，谁也没提过当年的事。'],
  ['互相提防', '都知道对方藏着半张地图。'],
  ['救命之恩', '雪夜里背着走了十里路。'],
  ['师徒', '教了本事，没教怎么回头。'],
]

/** Relates each character to the next one in the list. */
export const relateInTurn = (ids: number[]) =>
  ids.slice(1).map((to, index) => {
    const [relationship, description] = bonds[index % bonds.length]
    return { from: ids[index], to, relationship, description, directional: index % 2 === 1 }
  })

export const storyTitles = `
  第八盏灯 潮水记得 北岸无人 灯下账本 退潮之前 没有影子的人 七夜 借灯 渡口来客 石阶尽头 守灯人的谎 半枚铜钱
  今夜过江 旧城有雨 信是湿的 落款无名 桥只通到今夜 长灯不问 对岸 最后一班船`
  .trim()
  .split(/\s+/)

export const titleReasons = [
  '一看就想知道灯是谁点的',
  '它说中了我没说出口的那句话',
  '够短，够冷，像那晚的风',
  '读者会先问一句为什么，然后就翻开了',
  '这几个字里有所有人的下场',
]
