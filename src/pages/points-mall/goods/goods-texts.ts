import type { MallGoods } from '@/api/records/points-mall'
import { numberOrZero } from '@/api/replies'
import { partName } from './wardrobe-parts'

export const isPhysical = ({ goods_type }: MallGoods) => goods_type === 'physical'

export function remainingText(goods?: MallGoods): string {
  if (!goods) return '不限'
  if (isPhysical(goods)) return `${Math.max(numberOrZero(goods.stock), 0)} 件`
  const supply = numberOrZero(goods.total_supply)
  return supply > 0 ? `${Math.max(supply - numberOrZero(goods.exchanged_count), 0)} 份` : '不限'
}

/** Returns the text that tells users how they receive the goods that they get for their points. */
export function usageText({ goods_type, ref_info }: MallGoods): string {
  if (goods_type === 'virtual_style')
    return `兑换后立即发放到你的账号，可在「角色创建器 → 仓库」中装备到「${partName(ref_info?.part_code) || '对应部位'}」部位使用。`
  if (goods_type === 'virtual_gugu')
    return '兑换后立即发放到你的账号，可在「角色详情 → 咕咕奇遇」中选择该奇遇开始创作。'
  return '实物礼品将由平台统一寄出，兑换后不可撤销（除平台取消）。'
}
