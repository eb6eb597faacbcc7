import type { OcCharacter } from '@/api/records/oc-character'
import type { StoryMember } from '@/api/records/world'
import type { CharacterSource } from '@/api/records/world-story'
import { occupationLabels, labelFor } from '@/components/world/occupations'

/** A character that the author can add to the story. */
export interface Candidate extends OcCharacter {
  source?: CharacterSource
  /** Shown instead of `occupation` if that is missing. */
  identity?: string
}

export const sourceNames: Record<CharacterSource, string> = {
  world_main: '世界主角色',
  user: '我的私密角色',
  co_create: '共创角色',
}
const genders = { male: '男', female: '女', other: '其他', unknown: '未知' }

const genderLabel = (gender?: string) => labelFor(genders, gender) || '未知'
const occupationLabel = (code?: string) => labelFor(occupationLabels, code) || '未知职业'

export const memberNote = ({ gender, occupation }: OcCharacter) =>
  `${genderLabel(gender)} · ${occupationLabel(occupation)}`

/** Returns the gender and occupation of a character. If neither is known, returns the role in the story instead. */
export function characterMetaText(member?: StoryMember) {
  if (!member) return '角色'
  const texts = [labelFor(genders, member.gender), labelFor(occupationLabels, member.occupation)].filter(
    Boolean,
  )
  if (texts.length) return texts.join(' · ')
  return member.role_type === 'main' ? '主角' : member.role_type ? '配角' : '角色'
}

export const candidateNote = ({ source, occupation, identity }: Candidate) =>
  `${(source && sourceNames[source]) || sourceNames.co_create} · ${occupationLabel(occupation || identity)}`
