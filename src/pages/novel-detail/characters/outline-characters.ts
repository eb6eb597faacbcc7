import type { NovelCharacter } from '@/api/records/character'

const followingTopics = ['核心冲突', '主线情节', '亮点', '故事背景']
const characterLabels = [
  ['性别', 'gender'],
  ['年龄', 'age'],
  ['身份', 'identity'],
  ['性格', 'personality'],
  ['人物小传', 'biography'],
  ['小传', 'biography'],
] as const
const separator = '[：:,，]'

/** Returns the text after `主角：` or `配角：`, up to the first of the `stops`. */
function findBlock(outline: string, name: string, stops: string[]): string {
  const opening = new RegExp(`${name}[：:]`).exec(outline)
  if (!opening) return ''
  const rest = outline.slice(opening.index + opening[0].length)
  const stopIndexes = stops.map((stop) => rest.indexOf(stop)).filter((at) => at >= 0)
  return rest.slice(0, Math.min(rest.length, ...stopIndexes))
}

/**
 * Removes the marks of lists and headings from a line. Some outlines begin a character with `姓名：林远`, others with
 * `林远：`. The first form is changed to the second.
 */
const plainLine = (line: string) =>
  line
    .replace(/^\s*(?:[-•·●*#]+|\d+[.、)）])\s*|\*\*/g, '')
    .replace(new RegExp(`^姓名${separator}(.*)`), '$1：')
    .trim()

function parseCharacters(block: string, type: NovelCharacter['type']): NovelCharacter[] {
  const people: NovelCharacter[] = []
  for (const line of block.split('\n').map(plainLine)) {
    const [label, field] =
      characterLabels.find(([label]) => new RegExp(`^${label}${separator}`).test(line)) ?? []
    const person = people.at(-1)
    if (field) {
      if (person) person[field] = line.slice(label!.length + 1).trim()
      continue
    }
    const name = /^([^：,，]+)[：,，]/.exec(line)?.[1]?.trim()
    if (name) people.push({ id: null, name, type, exit_chapter: null })
  }
  return people
}

/** Older outlines list the characters as text. Returns them as records without an id. */
export const parseOutlineCharacters = (outline: string) => ({
  protagonists: parseCharacters(findBlock(outline, '主角', ['配角', ...followingTopics]), 'protagonist'),
  supporting: parseCharacters(findBlock(outline, '配角', followingTopics), 'supporting'),
})

/**
 * Returns the stored characters, followed by those that only the outline mentions. Two characters with the same name
 * count as one, and the stored one is used.
 */
export const addMissingCharacters = (stored: NovelCharacter[], fromOutline: NovelCharacter[]) =>
  fromOutline.reduce(
    (list, character) => (list.some(({ name }) => name === character.name) ? list : [...list, character]),
    stored,
  )
