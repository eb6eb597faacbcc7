import type { CreatorRecord } from '@/api/records/creator-center'
import { numberOrZero } from '@/api/replies'
import { readListPage } from '@/composables/list-page'
import { listFinder } from '@/shell/plain-endpoint'
import { creatorCenterGet } from '../requests'

export type RecordKind = 'level' | 'exp' | 'points' | 'income' | 'withdraw'

interface RecordKindInfo {
  action: string
  title: string
  note: string
}
export const recordKinds: Record<RecordKind, RecordKindInfo> = {
  level: { action: 'get_level_logs', title: '等级变化记录', note: '每一次升级都会记录在这里' },
  exp: { action: 'get_exp_logs', title: '经验记录', note: '发布内容与积分兑换都会增加经验' },
  points: { action: 'get_points_logs', title: '积分记录', note: '他人使用你的角色会为你带来积分' },
  income: { action: 'get_income_logs', title: '稿费明细', note: '他人解锁你的漫画章节产生稿费' },
  withdraw: { action: 'get_withdraw_records', title: '提现记录', note: '平台人工打款至已实名绑定的银行卡' },
}

export const readRecords = listFinder('records')
export const getRecords = (kind: RecordKind, page = 1) =>
  creatorCenterGet(recordKinds[kind].action, { page, limit: 20 })

/** Returns by how much a record has changed the experience, points or income. Negative if something was spent. */
export const amountOf = (kind: RecordKind, { delta, amount, change_value }: CreatorRecord) =>
  numberOrZero(delta ?? (kind === 'income' ? amount : change_value))

/**
 * Loads the latest records and returns a key for each one that matches. Records have no id, so their time and amounts
 * have to identify them.
 */
export async function loadRecordKeys(kind: RecordKind, isMatch: (row: CreatorRecord) => boolean) {
  const { rows } = readListPage<CreatorRecord>(await getRecords(kind), readRecords)
  return rows.filter(isMatch).map(({ created_at, delta, amount }) => [created_at, delta, amount].join(' '))
}
