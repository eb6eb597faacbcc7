import type { CreatorRecord } from '@/api/records/creator-center'
import { amountOf, type RecordKind } from './record-kinds'

interface RecordTexts {
  title: string
  note?: string
  change?: string
  isLoss?: boolean
}

export function recordTexts(kind: RecordKind, record: CreatorRecord): RecordTexts {
  const { remark, change_name, change_type } = record
  if (kind === 'withdraw')
    return {
      title: `提现 ¥${record.amount ?? 0}${record.status_text ? `（${record.status_text}）` : ''}`,
      note: `结算周期 ${record.period || '—'}`,
    }
  if (kind === 'level')
    return {
      title: `升级至 Lv.${record.level_after} ${record.level_name ?? ''}`,
      note: remark,
      change: record.level_before ? `Lv.${record.level_before} → Lv.${record.level_after}` : undefined,
    }
  const amount = amountOf(kind, record)
  return {
    title: change_name || change_type || '',
    note: remark,
    change: `${amount < 0 ? '' : '+'}${kind === 'income' ? amount.toFixed(2) : amount}`,
    isLoss: amount < 0,
  }
}
