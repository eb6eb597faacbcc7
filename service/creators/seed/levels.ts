/*
 * Joins three parallel lists, the names, the starting experience and the rewards, into the creator
 * levels. Only the index links them, so a new level needs an entry at the same place in each.
 */
import type { LevelRow } from '../rows.ts'

const names = '初入Quillmere 灯下试笔 听雨成章 渡口执笔 长夜掌灯 山河入卷 星汉落墨 万里惊鸿 卷中造化'.split(
  ' ',
)
/**
 * Must rise, because the level lookup takes the last start that is not above the experience. The
 * leading 0 gives newcomers level 1.
 */
const starts = [0, 100, 400, 1200, 2200, 4200, 8000, 12_000, 24_000]

const levelRewards: Omit<LevelRow['rewards'][number], 'key'>[][] = [
  [{ type: 'words', value: 1000, name: '新人字包' }],
  [{ type: 'points', value: 10, name: '试笔积分' }],
  [{ type: 'style', value: 1, name: '听雨蓑衣' }],
  [
    { type: 'gugu', value: 3, name: '渡口夜话' },
    { type: 'points', value: 40, name: '执笔积分' },
  ],
  [
    { type: 'style', value: 1, name: '掌灯长衫' },
    { type: 'words', value: 20_000, name: '长夜字包' },
  ],
  [{ type: 'gugu', value: 1, name: '山中来客' }],
  [{ type: 'points', value: 200, name: '落墨积分' }],
  [{ type: 'style', value: 1, name: '惊鸿羽衣' }],
  [{ type: 'gugu', value: 1, name: '造化之笔' }],
]

/**
 * The key joins type and place within the level, so the points of level 4 are `points_2`.
 * Reordering gifts changes keys and detaches claims already stored.
 */
export const seedLevels = () =>
  names.map((level_name, index): LevelRow => ({
    level: index + 1,
    level_name,
    min_exp: starts[index],
    rewards: levelRewards[index].map((gift, place) => ({ ...gift, key: `${gift.type}_${place + 1}` })),
  }))

/** Level rewards that were already claimed, by user id. `3_style_1` is the reward `style_1` of level 3. */
export const seedClaimedRewards = (): Record<string, string[]> => ({
  1: ['1_words_1', '2_points_1', '3_style_1', '4_gugu_1'],
  2: [],
})
