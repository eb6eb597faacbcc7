import type { PublicLibrary } from '@/api/records/library'

type Identified = Pick<PublicLibrary, 'id'>

const backgrounds = [
  'linear-gradient(135deg, #fffaf6, #fff3ec)',
  'linear-gradient(160deg, #fffdf8, #fdf5e8)',
  'linear-gradient(135deg, #fff6f2, #fff 50%, #fffaf0)',
  'linear-gradient(180deg, #fffbf7, #fbf4ee)',
  'linear-gradient(120deg, #fefaf3, #fff1ea)',
  '#fff',
  '#fffaf5',
  '#fdf8f2',
]
const paddings = [6, 8, 10, 12, 14, 16, 18, 20]
const radii = [4, 6, 8, 10, 12, 14, 16, 18, 20]
const shadows = [
  'none',
  '0 1px 3px rgb(26 20 10 / 0.04)',
  '0 2px 8px rgb(26 20 10 / 0.05)',
  '0 4px 14px rgb(26 20 10 / 0.07)',
  '0 2px 8px rgb(255 107 53 / 0.06)',
  '0 4px 14px rgb(255 107 53 / 0.09)',
]
const borderOpacities = [0.02, 0.04, 0.06, 0.08, 0.1, 0.12, 0.15]

const titleSizes = [
  { title: 14, descriptionLines: 2 },
  { title: 14, descriptionLines: 2 },
  { title: 15, descriptionLines: 3 },
  { title: 15, descriptionLines: 3 },
  { title: 16, descriptionLines: 3 },
]
const titleWeights = [600, 600, 700]
const roomySizes = { avatar: 20, author: 11, count: 10, footerSpace: 10 }
const compactSizes = { avatar: 18, author: 10, count: 9, footerSpace: 8 }

/** Turns the id of a library into a number from 0 to 2^31, always the same for the same id. */
export function libraryCardHash(id: unknown) {
  const text = String(id)
  let hash = 0
  for (let index = 0; index < text.length; index++) hash = (hash * 31 + text.charCodeAt(index)) | 0
  return Math.abs(hash)
}

const pick = <T>(choices: T[], number: number) => choices[Math.floor(number) % choices.length]

/**
 * Returns the styles for the frame of a library's card. They are chosen by its id, so that the cards differ from each
 * other, but each card always looks the same.
 */
export function cardLook({ id }: Identified) {
  const hash = libraryCardHash(id)
  const hasBorder = Math.floor(hash / 16) % 10 < 8
  return {
    background: pick(backgrounds, hash),
    padding: `${pick(paddings, hash)}px`,
    borderRadius: `${pick(radii, hash / 4)}px`,
    boxShadow: pick(shadows, hash / 8),
    border: hasBorder ? `1px solid rgb(255 107 53 / ${pick(borderOpacities, hash)})` : 'none',
  }
}

/**
 * Returns the sizes of the avatar and the texts on a library's card, in pixels. The description is cut to
 * `descriptionLines` lines.
 */
export function cardTextLook({ id }: Identified) {
  const hash = libraryCardHash(id)
  return {
    ...(hash % 10 < 3 ? compactSizes : roomySizes),
    ...pick(titleSizes, hash),
    titleWeight: pick(titleWeights, hash),
  }
}

export function popularityTag({ use_count }: Pick<PublicLibrary, 'use_count'>) {
  const count = Number(use_count)
  if (count > 1000) return '🔥超热门'
  if (count > 500) return '⭐很受欢迎'
  return count > 100 ? '👍推荐' : undefined
}
