/*
 * Supplies the fields that set short stories apart from works with chapters. The seeds of novels
 * spread either storyPartsOf or emptyStoryParts into each row, so both must cover the same fields,
 * which the StoryParts type enforces.
 */
import { composeProse, type People } from '../../core/prose.ts'
import type { NovelRow, StoryParts } from '../rows.ts'

interface StorySeed {
  category: string
  background: string
  plot: string
}

/**
 * The keys are the exact titles of the short works in the novel seeds. Renaming a work there means
 * renaming its key here.
 */
const stories: Record<string, StorySeed> = {
  最后一班渡轮: {
    category: '悬疑',
    background: '江上的大桥明天通车，今晚是渡轮的最后一班。船上只有七个乘客，却卖出了八张票。',
    plot: '阿满替父亲值最后一夜的班。船到江心，多出来的那位乘客说出了她父亲从未告诉过她的名字。靠岸时，船上又只剩下七个人。',
  },
  借火: {
    category: '现实',
    background: '东北小城的一座废弃火车站。末班车取消多年，仍有人每晚来候车。',
    plot: '老魏在站台上向一个陌生人借火，两个人用一支烟的工夫，说完了各自没能送走的人。天亮时，铁轨上落满了雪，没有脚印。',
  },
  第七个雪人: {
    category: '治愈',
    background: '外婆家在山里，每年只下一场雪。念念每年堆一个雪人，每个雪人都有名字。',
    plot: '外婆开始忘事的那个冬天，念念决定把前六个雪人重新堆一遍。堆到第七个时，外婆先叫出了它的名字。',
  },
  失物招领处: {
    category: '奇幻',
    background: '地铁终点站的失物招领处，柜子里存着的不只是伞和书包。',
    plot: '方寻在整理旧柜子时，发现一只写着自己名字的纸箱。来认领它的女孩说，里面装的是他十年前弄丢的一个下午。',
  },
  灯塔值班日志: {
    category: '科幻',
    background: '外海的一座无人航道上，灯塔仍按旧规矩每晚点亮，日志写给不会来的船。',
    plot: '守塔人发现日志上出现了不是自己写的一行字。他开始在日志里与对方通信，直到对方写下了明天的日期和天气。',
  },
  一封没有寄出的信: {
    category: '言情',
    background: '老邮局拆迁前的最后一周，仓库里清出一箱没有寄出的信。',
    plot: '她在箱子里认出了他的字。信封上的地址是她现在的家，邮戳却是他们相识之前的那一年。',
  },
  半盏灯: {
    category: '古风',
    background: '书院后山有一间不许点整盏灯的藏书楼。',
    plot: '书生夜读，替阿灯守住剩下的半盏灯。放榜那天他才知道，楼里从来没有第二个人。',
  },
}

/**
 * Holds only strings and numbers, so spreading it into many rows shares nothing that could change
 * between them.
 */
export const emptyStoryParts: StoryParts = {
  content: '',
  category: '',
  target_words: 0,
  story_background: '',
  main_plot: '',
  protagonists: '',
  supportings: '',
}

/** Returns the fields that a short story has in addition to those of every work. */
export function storyPartsOf({ id, title }: Pick<NovelRow, 'id' | 'title'>, people: People): StoryParts {
  // The lookup is asserted to succeed. A short work whose title has no entry makes this
  // destructuring throw while the tables are being built.
  const { category, background, plot } = stories[title]!
  const { hero, friend } = people
  // The people are stored as JSON strings of lists, here with one person each, whereas
  // emptyStoryParts has empty strings in these fields, which JSON.parse would reject.
  return {
    content: composeProse(3000, id, people),
    category,
    target_words: 8000,
    story_background: background,
    main_plot: plot,
    protagonists: JSON.stringify([{ name: hero, description: '故事从这个人的一夜开始。' }]),
    supportings: JSON.stringify([{ name: friend, description: '知道得最多，说得最少。' }]),
  }
}
