import { groupRows, rowsOf, tableOf, type Table } from '../../core/rows.ts'
import type { ResidentRow, WorldRelationRow } from '../rows.ts'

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

/** Everybody has come to know the others through somebody who was there before them. */
export const seedWorldRelations = (residents: Table<ResidentRow>) =>
  tableOf(
    [...groupRows(rowsOf(residents), ({ worldview_id }) => worldview_id).values()]
      .flatMap((group) =>
        group.slice(1).map((resident, index) => ({ resident, index, known: group[Math.floor(index / 4)] })),
      )
      .map(({ resident, index, known }, place): WorldRelationRow => {
        const [relationship, description] = ties[index % ties.length]
        return {
          id: place + 1,
          worldview_id: resident.worldview_id,
          story_id: 0,
          from: known.character_id,
          to: resident.character_id,
          relationship,
          description,
          directional: oneWay.includes(relationship),
        }
      }),
  )
