import type { Banner } from '../../../src/api/records/article.ts'
import { picture } from '../../core/pictures.ts'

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
