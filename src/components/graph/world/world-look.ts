import { worldAssetUrl } from '@/shell/asset-url'
import { labelOf, type GraphLook } from '../graph-look'
import { isPair, type Person } from '../useRelations'

/** Somebody of a world, who may have a face. */
export interface Resident extends Person {
  occupation?: string
  is_main?: boolean | number
  portrait_thumb_url?: string
  portrait_url?: string
  avatar?: string
}

const tones = {
  main: { background: '#FF6B35', border: '#FF8C5A', face: 46, circle: 50 },
  other: { background: '#3B82F6', border: '#60A5FA', face: 38, circle: 40 },
}
const smallFace = 30
/** Behind a picture that has not come. */
const noFace = '#F1F2F4'

const isMain = ({ type, is_main }: Resident) =>
  type === 'protagonist' || type === 'main' || is_main === true || Number(is_main) === 1

function nodeOf(resident: Resident, isPreview: boolean) {
  const { id, name = '', identity, occupation } = resident
  const { background, border, face, circle } = tones[isMain(resident) ? 'main' : 'other']
  const portrait = resident.portrait_thumb_url || resident.portrait_url || resident.avatar
  const title = [name, identity || occupation].filter(Boolean).join('\n')
  if (!portrait)
    return {
      id,
      title,
      label: labelOf(name),
      shape: 'circle',
      size: circle,
      color: { background, border },
      font: { color: '#FFFFFF', size: 12 },
    }
  return {
    id,
    title,
    label: '',
    shape: 'circularImage',
    image: worldAssetUrl(portrait),
    size: isPreview ? smallFace : face,
    borderWidth: 3,
    color: { border, background: noFace, highlight: { border: tones.main.background, background: noFace } },
  }
}

export const worldLook = (isPreview: boolean): GraphLook => ({
  nodeOf: (resident) => nodeOf(resident, isPreview),
  lineOf({ source, target, relationship, directional }, all) {
    const isReturned = all.some((other) => isPair(other, target, source))
    return {
      from: source,
      to: target,
      label: relationship,
      arrows: directional ? 'to' : '',
      color: { color: '#B0B3B8', highlight: '#FF6B35' },
      font: { size: 12, color: '#333333', strokeWidth: 3, background: 'rgba(255,255,255,0.85)' },
      smooth: isReturned
        ? { enabled: true, type: 'curvedCW', roundness: 0.3 }
        : { enabled: true, type: 'continuous', roundness: 0.2 },
    }
  },
})
