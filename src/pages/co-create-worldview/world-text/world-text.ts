/**
 * The parts of the text that describes a world (世界观档案), in their order, and their labels. The labels are used in the
 * text itself, in the editor, and in messages about forbidden content.
 */
export const sectionLabels = {
  worldName: '世界名称',
  overview: '世界概览',
  rules: '规则体系',
  geography: '地理状态',
  era: '时代背景',
}
export type ArchiveSections = Record<keyof typeof sectionLabels, string>

const labelEntries = Object.entries(sectionLabels) as [keyof ArchiveSections, string][]
const keysByLabel: Record<string, keyof ArchiveSections> = {
  ...Object.fromEntries(labelEntries.map(([key, name]) => [name, key])),
  时代背景设定: 'era',
}
const sectionLabelPattern = new RegExp(`【(${Object.keys(keysByLabel).join('|')})】`)

export const emptySections = (): ArchiveSections => ({
  worldName: '',
  overview: '',
  rules: '',
  geography: '',
  era: '',
})

export const isBlank = (sections: ArchiveSections) => !Object.values(sections).some((text) => text.trim())

/**
 * Splits a text at its labels, such as 【世界概览】. If a part occurs twice, the last one counts. Text before the first
 * label is left out.
 */
export function parseWorldArchive(text: string) {
  const sections = emptySections()
  const [, ...pieces] = text.split(sectionLabelPattern)
  for (let at = 0; at < pieces.length; at += 2) sections[keysByLabel[pieces[at]!]!] = pieces[at + 1]!.trim()
  return sections
}

/**
 * Reads a text that AI has written about the world. Labels such as 【世界概览】 divide it into its parts. If it has no
 * labels, all of it becomes the overview, so that the user does not lose a text that was paid for.
 */
export function parseGeneratedText(text: string) {
  const sections = parseWorldArchive(text)
  return isBlank(sections) ? { ...sections, overview: text.trim() } : sections
}

export const buildWorldArchive = (sections: ArchiveSections) =>
  labelEntries
    .filter(([key]) => sections[key])
    .map(([key, name]) => `【${name}】\n${sections[key]}`)
    .join('\n\n')
