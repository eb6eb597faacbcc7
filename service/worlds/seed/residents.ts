import { tableOf } from '../../core/rows.ts'
import type { ResidentRow } from '../rows.ts'

/**
 * Role, personality and motivation of the characters who live in a world, separated by `|`. Some of them are empty.
 */
const roles = `
  守灯人|沉默、记性太好、念旧|守护
  医女|温和，固执|偿还，寻人
  摆渡的少年|胆大,嘴硬|追求自由
  老船工|寡言、好酒|
  账房先生|谨慎、精明、护短|
  巡夜人||查清旧案
  说书人|健谈、爱打岔|让故事有人听
  盐商之女|骄傲、心软|离开这座城
  旧王的侍卫长|忠诚|守护，赎罪
  |好奇、话多|追求真理`
  .trim()
  .split('\n')
  .map((line) => line.trim().split('|'))

const factions = ['听雨楼', '渡口', '', '旧王城', '']

/** The first world has 27 residents. The others have up to three, and every fourth world has none. */
const residentsIn = (world: number) => (world === 1 ? 27 : (world * 5) % 4)

const worldCount = 48

export const seedResidents = () =>
  tableOf(
    Array.from({ length: worldCount }, (_, index) => index + 1)
      .flatMap((worldview_id) =>
        Array.from({ length: residentsIn(worldview_id) }, (_, residentIndex) => ({
          worldview_id,
          residentIndex,
        })),
      )
      .map(({ worldview_id, residentIndex }, index): ResidentRow => {
        const [role_title, personality, motivation] = roles[(worldview_id + residentIndex - 1) % roles.length]
        return {
          id: index + 1,
          worldview_id,
          character_id: ((worldview_id + residentIndex - 1) % 50) + 1,
          role_title,
          faction: factions[residentIndex % factions.length],
          personality,
          motivation,
        }
      }),
  )
