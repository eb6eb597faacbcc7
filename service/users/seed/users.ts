import { picture } from '../../core/pictures.ts'
import { tableOf } from '../../core/rows.ts'
import { daysAgo } from '../../core/times.ts'
import type { UserRow } from '../rows.ts'
import { newUser } from '../users.ts'

const user = (id: number, username: string, phone: string, values: Partial<UserRow>): UserRow => ({
  ...newUser(username, phone, 'quillmere', {
    avatar: picture(200, 200, username, 'portrait'),
    invite_code: `QM${String(id).padStart(4, '0')}`,
    ...values,
  }),
  id,
})

/** Names of the users who publish something, each with the text of their profile. */
const writers = `
  阿迟 写得慢，但每天都写。
  林深见鹿 古风与山水，偶尔写刀。
  半盏灯 深夜更新，清晨删改。
  龙尾巴 只写龙，和养龙的人。
  江心月 船、渡口、没寄出的信。
  墨白 悬疑短篇，结局不剧透。
  山有木兮 木匠的女儿，写木头的脾气。
  一碗云吞 美食文作者，写饿了别怪我。
  纸上谈兵 历史与兵法，考据控。
  昼寝 白天睡觉，夜里造世界。
  橘子汽水 青春、夏天、没说出口的话。
  北窗 科幻软硬都吃。
  拾荒的猫 收留被删掉的句子。
  霜降 冷题材，暖结局。
  小满未满 正在写第一本长篇。
  铁匠铺 武侠，一招一式都试过。
  听风的人 只写对话。
  陈皮 民俗故事，奶奶讲的。
  千里共 异地作者二人组。
  云上驿站 世界观搭建爱好者。
  旧钟表 时间题材专业户。
  鹿鸣 儿童文学，也写给大人。
  渔火 江湖夜雨十年灯。
  七号车厢 在通勤路上写完了三本书。
  白噪音 写不出来的时候就去洗碗。`
  .trim()
  .split('\n')
  .map((line, index) => {
    const [name, bio] = line.trim().split(' ')
    const values = { bio, register_days: 90 + index * 17, followers_count: 15_800 - index * 603 }
    return user(index + 6, name, `137000001${String(index).padStart(2, '0')}`, values)
  })

/** Parts of the names of 45 users who only read. They have no avatar. */
const nameStarts = ['晚风', '青石', '听雪', '空山', '浅草', '长街', '远灯', '小舟', '星野']
const nameEndings = ['与茶', '来信', '不眠', '读者', '在路上']
const readers = nameEndings
  .flatMap((ending) => nameStarts.map((start) => start + ending))
  .map((name, index) => {
    const values = {
      avatar: '',
      register_days: 20 + index * 9,
      followers_count: (index * 13) % 40,
      // Every third reader has registered with the invitation code of user 1.
      ...(index % 3 === 0 && { invited_by: 1 }),
    }
    return user(index + 31, name, `136000001${String(index).padStart(2, '0')}`, values)
  })

export const writerOf = (index: number) => writers[index % writers.length]

export const seedUsers = () =>
  tableOf([
    user(1, '沈听澜', '13800000000', {
      bio: '白天画图纸，夜里写故事。',
      is_vip: 1,
      vip_expire_time: daysAgo(-120),
      word_count: 186_500,
      balance: '326.80',
      register_days: 412,
      following_count: 36,
      followers_count: 1280,
      total_likes_received: 5342,
    }),
    user(2, '青梧', '13900000000', {
      bio: '写短篇，也写没写完的长篇。',
      word_count: 12_000,
      balance: '18.00',
      register_days: 37,
      following_count: 12,
      followers_count: 46,
      total_likes_received: 208,
    }),
    user(3, '老周讲故事', '13700000003', { register_days: 800, followers_count: 9120 }),
    user(4, '南柯一页', '13700000004', { register_days: 260, followers_count: 640 }),
    user(5, '用户_13700000005', '13700000005', { register_days: 3 }),
    ...[...writers, ...readers].map((row) => ({ ...row })),
  ])
