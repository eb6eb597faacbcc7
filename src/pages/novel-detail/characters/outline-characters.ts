import type { NovelCharacter } from '@/api/records/character'

const ends = ['核心冲突', '主线情节', '亮点', '故事背景']
const fields = [
  ['性别', 'gender'],
  ['年龄', 'age'],
  ['身份', 'identity'],
  ['性格', 'personality'],
  ['人物小传', 'biography'],
  ['小传', 'biography'],
] as const
const separator = '[：:,，]'

/** The text behind `主角：` or `配角：`, up to whatever the outline speaks of next. */
function blockOf(outline: string, name: string, stops: string[]): string {
  const opening = new RegExp(`${name}[：:]`).exec(outline)
  if (!opening) return ''
  const rest = outline.slice(opening.index + opening[0].length)
  const found = stops.map((stop) => rest.indexOf(stop)).filter((at) => at >= 0)
  return rest.slice(0, Math.min(rest.length, ...found))
}

/** Without the marks of lists and headings. `姓名：林远` reads like `林远：`. */
const plainLine = (line: string) =>
  line
    .replace(/^\s*(?:[-•·●*#]+|\d+[.、)）])\s*|\*\*/g, '')
    .replace(new RegExp(`^姓名${separator}(.*)`), '$1：')
    .trim()

function peopleIn(block: string, type: NovelCharacter['type']): NovelCharacter[] {
  const people: NovelCharacter[] = []
  for (const line of block.split('\n').map(plainLine)) {
    const [label, field] = fields.find(([label]) => new RegExp(`^${label}${separator}`).test(line)) ?? []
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

/** Older outlines hold the novel's characters as text. */
export const parseOutlineCharacters = (outline: string) => ({
  protagonists: peopleIn(blockOf(outline, '主角', ['配角', ...ends]), 'protagonist'),
  supporting: peopleIn(blockOf(outline, '配角', ends), 'supporting'),
})

/** The service's characters, and behind them those that only the outline knows. */
export const withOutline = (stored: NovelCharacter[], found: NovelCharacter[]) =>
  found.reduce(
    (list, character) => (list.some(({ name }) => name === character.name) ? list : [...list, character]),
    stored,
  )
