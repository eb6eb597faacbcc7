import type { ResidentCandidate, World } from '@/api/records/world'
import { numberOrZero } from '@/api/replies'
import { occupationLabels, labelFor } from '@/components/world/occupations'

const genders: Record<string, string> = { male: '男', female: '女' }
const eras: Record<string, string> = { ancient: '古代角色', modern: '现代角色' }

export const eraLabel = (code?: string) => labelFor(eras, code)

export const characterMetaLine = ({ gender, age, occupation, era }: ResidentCandidate) =>
  [
    labelFor(genders, gender),
    numberOrZero(age) > 0 && `${age}岁`,
    labelFor(occupationLabels, occupation),
    eraLabel(era),
  ]
    .filter(Boolean)
    .join(' · ') || '暂无信息'

export const isOfOtherEra = ({ era }: ResidentCandidate, { era_type }: World) =>
  Boolean(era && era_type && era !== era_type)

/** Returns the reason why the character cannot be added to the world. Empty if it can. */
export function obstacleTo(candidate: ResidentCandidate, world: World): string {
  if (candidate.status && candidate.status !== 'completed')
    return '该角色资料尚未完善，无法添加为主角色。请先完成角色生成或确认。'
  if (!isOfOtherEra(candidate, world)) return ''
  const era = world.era_text || eraLabel(world.era_type)
  return `该角色为${eraLabel(candidate.era)}，不符合当前世界时代（${era}），不能作为原住民。`
}
