import type { OcCharacter } from '@/api/records/oc-character'
import type { StoryMember } from '@/api/records/world'
import type { StorySource } from '@/api/records/world-story'
import { occupationLabels, labelFor } from '@/components/world/occupations'

/** Of the service, whose characters may come into the story. */
export interface Candidate extends OcCharacter {
  source?: StorySource
  /** In words, where no occupation is known. */
  identity?: string
}

export const sources: Record<StorySource, string> = {
  world_main: '世界主角色',
  user: '我的私密角色',
  co_create: '共创角色',
}
const genders = { male: '男', female: '女', other: '其他', unknown: '未知' }

const occupationLabel = (code?: string) => labelFor(occupationLabels, code) || '未知职业'

export const memberNote = ({ gender, occupation }: OcCharacter) =>
  `${labelFor(genders, gender) || '未知'} · ${occupationLabel(occupation)}`

/** Of somebody who may appear in a chapter; what is not known is left out. */
export function characterMetaText(member?: StoryMember) {
  if (!member) return '角色'
  const known = [labelFor(genders, member.gender), labelFor(occupationLabels, member.occupation)].filter(
    Boolean,
  )
  if (known.length) return known.join(' · ')
  return member.role_type === 'main' ? '主角' : member.role_type ? '配角' : '角色'
}

export const candidateNote = ({ source, occupation, identity }: Candidate) =>
  `${(source && sources[source]) || sources.co_create} · ${occupationLabel(occupation || identity)}`
