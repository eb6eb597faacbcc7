import { picture } from '../../core/pictures.ts'

/** Banners of the discover page. Each opens a world, a character or the list of public libraries. */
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
