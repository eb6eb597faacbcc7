import type { OcCharacter } from '@/api/records/oc-character'
import { OC_CODE_LABELS } from '@/components/character/code-labels'

/** Returns the width of a letter as a part of the font size. Chinese and Japanese letters are square. */
const letterWidth = (letter: string) => (/[\u4e00-\u9fa5\u3040-\u30ff\u3100-\u312f]/.test(letter) ? 1 : 0.55)

/**
 * Returns the font size of a name in pixels. A long name gets smaller letters, so that it fills about a third of the
 * screen's width, but never so small that it cannot be read.
 */
export function nameFontSize(name: string, screenWidth: number) {
  const width = [...name].reduce((sum, character) => sum + letterWidth(character), 0)
  return Math.max(18, Math.min(40, Math.floor((0.35 * (screenWidth || 375)) / width)))
}

/** Returns the label below a character's name: the occupation, or the race if the occupation has no known code. */
export const occupationOrRace = ({ occupation = '', race_code = '' }: OcCharacter) =>
  OC_CODE_LABELS.occupation![occupation] || OC_CODE_LABELS.race_code![race_code] || '角色'

/** Returns the first sentence of the character's personality, or of its biography if there is none. */
export function firstSentenceAbout({ personality, biography }: OcCharacter) {
  const [sentence] = (personality || biography || '').trim().split(/[。！？!?\n\r]/)
  return sentence?.trim() ? `${sentence.trim()}。` : ''
}
