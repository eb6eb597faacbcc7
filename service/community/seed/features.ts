import type { WritingFeature, ListedPost } from '../../../src/api/records/writing-community.ts'
import { picture } from '../../core/pictures.ts'
import { tableOf } from '../../core/rows.ts'

/**
 * Writing tips and news. The app gets them in one list with the calls for submissions (`CallRow`). The ids of tips
 * and news start at 1001, so that no id appears twice in that list.
 */
export const seedFeatures = () =>
  tableOf<WritingFeature & { id: number }>([
    {
      id: 1001,
      feature_kind: 'tip',
      title: '第一章写完就卡住？先把结尾的灯点上',
      summary: '知道船要靠哪个岸，划桨就不慌了。',
      target_url: '/article/7',
    },
    {
      id: 1002,
      feature_kind: 'platform',
      title: '章节历史现在能对比两个版本',
      summary: '改坏了也不怕，随时找回上一稿。',
      target_url: '/article/4',
    },
    {
      id: 1003,
      feature_kind: 'tip',
      title: '对话写得像说话：念出来，删一半',
      summary: '三个小练习，今晚就能试。',
      target_url: '/article/9',
    },
  ])

/** An article that is pinned to the top of the home feed of every user. */
export const seedHomePins = (): (ListedPost & { isLegacy?: boolean })[] => [
  {
    kind: 'article',
    id: 2,
    isLegacy: true,
    pin_priority: 10,
    title: '写群像时怎样不让配角变成背景板',
    excerpt: '给每个人一件只有他会做的小事。',
    author: '南柯一页',
    author_avatar: picture(200, 200, '南'),
    image_url: picture(690, 388, '写群像时怎样不让配角变成背景板', 'landscape'),
  },
]
