import { groupRows, rowsOf, tableOf, type Table } from '../../core/rows.ts'
import type { ResidentRow, WorldRelationRow, WorldStoryRow } from '../rows.ts'
import { relateInTurn } from './story-ideas.ts'

const ties = `
  恋人|在听雨楼重逢，谁也没有先开口。
  旧友|十二年前同船渡江。
  师徒|只教了一手结绳，却管了他半辈子。
  亏欠|三年前送他离开的也是这个人。
  同乡|家里都只剩一口空井。
  追查|认定他知道沉船的真相。
  债主|账本上写着一盏灯的钱。
  同行|一个开方，一个抓药。`
  .trim()
  .split('\n')
  .map((line) => line.trim().split('|'))
const oneWay = ['亏欠', '追查', '债主']

type Relation = Omit<WorldRelationRow, 'id'>

/**
 * Relates each character who lives in a world, except the first one, to a character who comes earlier in the list.
 */
const relationsAmong = (residents: Table<ResidentRow>) =>
  [...groupRows(rowsOf(residents), ({ worldview_id }) => worldview_id).values()]
    .flatMap((group) =>
      group
        .slice(1)
        .map((resident, index) => ({ resident, index, acquaintance: group[Math.floor(index / 4)] })),
    )
    .map(({ resident, index, acquaintance }): Relation => {
      const [relationship, description] = ties[index % ties.length]
      return {
        worldview_id: resident.worldview_id,
        story_id: 0,
        from: acquaintance.character_id,
        to: resident.character_id,
        relationship,
        description,
        directional: oneWay.includes(relationship),
      }
    })

const relationsIn = ({ id, worldview_id, ...story }: WorldStoryRow) =>
  relateInTurn([...story.main_character_ids, ...story.supporting_character_ids]).map(
    (relation): Relation => ({ worldview_id, story_id: id, ...relation }),
  )

export const seedWorldRelations = (residents: Table<ResidentRow>, stories: Table<WorldStoryRow>) =>
  tableOf(
    [...relationsAmong(residents), ...rowsOf(stories).flatMap(relationsIn)].map((relation, index) => ({
      id: index + 1,
      ...relation,
    })),
  )
