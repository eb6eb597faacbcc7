import { tableOf } from '../../core/rows.ts'
import type { AchievementRow } from '../rows.ts'

/**
 * Category, name, progress, target, status, rewards and description, separated by spaces. The rewards `style`
 * (clothes or make-up for a character), `gugu` (an adventure) and `badge` have no amount. Status 1 means that the
 * rewards can be claimed, 2 that they were.
 */
const achievements = `
  create 十章不辍 10 10 1 points:50,exp:20 为同一部作品写满十章。
  popular 百人提灯 100 100 1 style 你的角色被一百位读者使用。
  comic 第一页分镜 0 1 0 words:5000 画完漫画的第一页。
  persist 七日不断更 7 7 2 gugu 连续七天更新作品。
  read 夜读三十卷 30 30 2 points:30 读完三十个章节。
  collect 九种咕咕奇遇 4 9 0 gugu 与角色经历九种不同的奇遇。
  create 落笔成文 1 1 2 exp:10 发布第一篇作品。
  create 十万言 86400 100000 0 points:120,words:10000 累计写下十万字。
  story 一城灯火 3 3 2 exp:60 在同一个世界里写三个故事。
  story 众声 5 12 0 points:60 一个故事里有十二位角色登场。
  popular 初有回响 10 10 2 points:10 收到十条评论。
  popular 千灯照夜 342 1000 0 style,points:200 作品获得一千次点赞。
  comic 连载开张 0 12 0 exp:120 发布十二话漫画。
  read 与人为善 20 20 2 words:2000 点赞二十篇文章。
  read 百卷藏心 46 100 0 points:80 收藏一百个章节。
  level 渐入佳境 4 3 2 points:20 升到三级。
  level 掌灯人 4 5 0 gugu 升到五级。
  collect 衣橱初成 6 20 0 style 收集二十件妆造。
  keep 月月有约 2 6 0 words:20000 连续六个月写作。
  persist 百日 41 100 0 points:300 连续一百天签到。
  create 另起一行 0 3 0 exp:40 同时连载三部作品。
  story 旧地重游 0 1 0 exp:15 为完结的故事写一篇番外。
  collect 地图之外 2 10 0 points:40 走遍十个世界。
  popular 一纸风行 0 1 0 badge 登上一次榜首。`
  .trim()
  .split('\n')
  .map((line) => line.trim().split(' '))

const rewardOf = (text: string) => {
  const [type, amount] = text.split(':')
  return type === 'badge' ? { type, name: '榜首纪念章' } : { type, value: Number(amount) || 1 }
}

type Progress = Pick<AchievementRow, 'progress' | 'status'>

const achievementsOf = (user_id: number, progressOverride?: Progress) =>
  achievements.map(
    ([category, name, progress, condition_value, status, rewards, description]): Omit<
      AchievementRow,
      'id'
    > => ({
      user_id,
      category,
      name,
      description,
      condition_value: Number(condition_value),
      rewards: rewards.split(',').map(rewardOf),
      progress: Number(progress),
      status: Number(status),
      ...progressOverride,
    }),
  )

/** The list of a new user contains all achievements that exist, each with a progress of 0. */
export const firstAchievements = (user_id: number) => achievementsOf(user_id, { progress: 0, status: 0 })

export const seedAchievements = () =>
  tableOf(achievementsOf(1).map((row, index): AchievementRow => ({ ...row, id: index + 1 })))
