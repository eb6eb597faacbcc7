import { worldAssetUrl } from '@/shell/asset-url'
import { circleNodeOptions, separateParallelLines, type GraphLook } from '../graph-look'
import { labelOf } from '../name-label'
import type { Person } from '../useRelations'

export interface WorldPerson extends Person {
  occupation?: string
  is_main?: boolean | number
  portrait_thumb_url?: string
  portrait_url?: string
  avatar?: string
}

const nodeStyles = {
  main: { background: '#FF6B35', border: '#FF8C5A', portraitSize: 36 },
  other: { background: '#3B82F6', border: '#60A5FA', portraitSize: 30 },
}
/** Shown in place of a portrait until it has loaded. */
const placeholderColor = '#F1F2F4'

const isMain = ({ type, is_main }: WorldPerson) =>
  type === 'protagonist' || type === 'main' || is_main === true || Number(is_main) === 1

function nodeOf(person: WorldPerson, isPreview: boolean) {
  const { id, name = '', identity, occupation } = person
  const { background, border, portraitSize } = nodeStyles[isMain(person) ? 'main' : 'other']
  const portrait = person.portrait_thumb_url || person.portrait_url || person.avatar
  const title = [name, identity || occupation].filter(Boolean).join('\n')
  if (!portrait)
    return {
      ...circleNodeOptions(name, isMain(person)),
      id,
      title,
      color: { background, border },
    }
  return {
    id,
    title,
    label: labelOf(name),
    font: { size: 17, color: '#333333', vadjust: -8, strokeWidth: 4, strokeColor: '#ffffff' },
    shape: 'circularImage',
    image: worldAssetUrl(portrait),
    size: isPreview ? nodeStyles.other.portraitSize : portraitSize,
    borderWidth: 3,
    color: {
      border,
      background: placeholderColor,
      highlight: { border: nodeStyles.main.background, background: placeholderColor },
    },
  }
}

export const worldLook = (isPreview: boolean): GraphLook => ({
  nodeOf: (person) => nodeOf(person, isPreview),
  lineOf: (relation, all) => ({
    ...separateParallelLines(relation, all),
    from: relation.source,
    to: relation.target,
    label: relation.relationship,
    arrows: relation.directional ? 'to' : '',
    color: { color: '#B0B3B8', highlight: '#FF6B35' },
    font: { size: 15, color: '#777777', strokeWidth: 3, background: 'rgba(255,255,255,0.85)' },
  }),
})
