/*
 * Supplies fixed entries for banners, featured tips and a pinned article. The banners and pins are
 * plain lists, whereas the features become a table keyed by id. Several entries point to rows of
 * other seeds by number: the discover banners name world 2 and character 1, which are 潮汐纪 and 沈渡
 * only as long as the lists of lands and people keep their order.
 */
import type { Banner } from '../../src/api/records/article.ts'
import type { WritingFeature, WritingPost } from '../../src/api/records/writing-community.ts'
import { picture } from '../pictures.ts'
import { tableOf } from '../rows.ts'

/**
 * A banner leads either to an article, by article_id, or to a path in external_url, and each entry
 * here sets just one of them. The list is built anew on each call, so changes to one result don't
 * reach the next.
 */
export const seedBanners = (): Banner[] => [
  {
    id: 1,
    title: '渡口征文：写一盏不肯熄灭的灯',
    image: picture(1035, 396, '渡口征文|写一盏不肯熄灭的灯', 'banner'),
    article_id: 23,
  },
  {
    id: 2,
    title: '三十天日更挑战',
    image: picture(1035, 396, '三十天日更|每天一点点，写完这一本', 'banner'),
    article_id: 24,
  },
  {
    id: 3,
    title: '作者榜',
    image: picture(1035, 396, '本月作者榜|看看大家都在读谁', 'banner'),
    external_url: '/ranklist',
  },
]

/** Those of the discover page lead to works. */
export const seedDiscoverBanners = () => [
  {
    id: 1,
    title: '本周世界：潮汐纪',
    image: picture(1035, 396, '潮汐纪', 'landscape'),
    target_type: 'world',
    target_id: 2,
  },
  {
    id: 2,
    title: '今夜的主角：沈渡',
    image: picture(1035, 396, '沈渡', 'landscape'),
    target_type: 'character',
    target_id: 1,
  },
  {
    id: 3,
    title: '公有库上新',
    image: picture(1035, 396, '公有库上新', 'landscape'),
    target_type: 'public_library',
  },
]

/** Ids above those of the calls, which stand in the same list. */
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

/** Above the feed of everybody: an article of the service. */
export const seedHomePins = (): (WritingPost & { isLegacy?: boolean })[] => [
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
