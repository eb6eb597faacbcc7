import type { OcCharacter } from '@/api/records/oc-character'
import { OC_CODE_LABELS } from '@/components/character/code-labels'

const widthOf = (character: string) =>
  /[\u4e00-\u9fa5\u3040-\u30ff\u3100-\u312f]/.test(character) ? 1 : 0.55

/** In pixels: a name takes about a third of the screen, and can always be read. */
export function nameSize(name: string, screenWidth: number) {
  const width = [...name].reduce((sum, character) => sum + widthOf(character), 0)
  return Math.max(18, Math.min(40, Math.floor((0.35 * (screenWidth || 375)) / width)))
}

/** What somebody is, in a word. */
export const callingOf = ({ occupation = '', race_code = '' }: OcCharacter) =>
  OC_CODE_LABELS.occupation![occupation] || OC_CODE_LABELS.race_code![race_code] || '角色'

/** The first sentence of what is told about somebody. */
export function quoteOf({ personality, biography }: OcCharacter) {
  const [sentence] = (personality || biography || '').trim().split(/[。！？!?\n\r]/)
  return sentence?.trim() ? `${sentence.trim()}。` : ''
}
