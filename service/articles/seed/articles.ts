import { picture } from '../../core/pictures.ts'
import { tableOf } from '../../core/rows.ts'
import { daysAgo } from '../../core/times.ts'
import type { ArticleRow } from '../rows.ts'

const titles = [
  '开篇三百字，决定读者走还是留',
  '写群像时怎样不让配角变成背景板',
  '伏笔不是埋得越深越好',
  '联系我们：加入作者交流群',
  '从一句台词写出一个人',
  '日更四千字的人，一天是怎么过的',
  '大纲写到什么程度可以动笔',
  '反派的动机，比主角的还要重要',
  '对话太长？试试让人物做点事',
  '短篇的结尾要留一口气',
  '战斗场面的节奏：三短一长',
  '古言里的称谓，一张表讲清楚',
  '悬疑小说的线索怎么发给读者',
  '卡文的时候，我在做什么',
  '世界观设定：先有规则，再有奇迹',
  '感情线升温的五个台阶',
  '书名怎么起，编辑看了三千本后说',
  '如何让读者记住你的小镇',
  '写作时的视角切换与它的代价',
  '把日常写得好看，靠的是观察',
  '新人作者常见的十个误会',
  '一章一个小钩子的练习法',
  '写龙之前，先写看见龙的人',
]

const activities = ['五', '四', '三', '二', '一'].flatMap((edition) =>
  [
    '「渡口」主题征文：写一盏灯、一条船，和一个不肯上岸的人',
    '三十天日更挑战',
    '第一章点评会：编辑在线，读你的开头',
    '同题短篇接力',
    '世界设定擂台',
  ].map((name) => `${name}（第${edition}期）`),
)

const categories = ['写作技巧#入门', '作者故事', '写作技巧#人物', '社区', '新手']
const sections = ['hot_recommend', '', 'announcement', '']

const paragraphs = [
  '很多人动笔之前会想很久：世界观够不够大，人物够不够多，主线够不够曲折。可是读者翻开第一页时，只看得见一个人，在一个地方，想要一样东西。',
  '先把这个人放进麻烦里。麻烦不必很大，丢了一把钥匙、错过了末班船、收到一封不该收到的信，都可以。麻烦会逼他做选择，选择会说出他是谁。',
  '写完第一稿后，把它放两天，再大声读一遍。读着绊嘴的地方，多半也是读者走神的地方。删掉解释，留下动作；删掉形容词，留下声音和气味。',
  '最后，给自己留一个明天继续的理由。停在一句话的中间，比停在一章的结尾更容易重新开始。',
]

export const seedArticles = () =>
  tableOf(
    [...titles, ...activities].map((title, index): ArticleRow => {
      const isActivity = index >= titles.length
      const author = ['老周讲故事', '南柯一页', 'Quillmere 编辑部'][index % 3]
      return {
        id: index + 1,
        title,
        content:
          `<p>${paragraphs[0]}</p><p><img src="${picture(690, 320, title.slice(0, 6))}" alt=""></p>` +
          `<h3>从一个小麻烦开始</h3><p>${paragraphs[1]}</p><p>${paragraphs[2]}</p><p>${paragraphs[3]}</p>`,
        cover_image: picture(700, 300, title, 'landscape'),
        category: isActivity ? '活动' : categories[index % categories.length],
        section: isActivity ? 'activity' : sections[index % sections.length],
        created_at: daysAgo(index * 2 + 1),
        publish_time: daysAgo(index * 2 + 1).slice(0, 10),
        creator_id: [3, 4, 3][index % 3],
        creator_name: author,
        creator_avatar: picture(200, 200, author, 'portrait'),
        comment_count: 0,
        view_count: Math.round(5200 * 0.95 ** index) + ((index * 613) % 900),
        like_count: Math.round(320 * 0.95 ** index),
        is_top: index === 1 ? 1 : 0,
      }
    }),
  )
