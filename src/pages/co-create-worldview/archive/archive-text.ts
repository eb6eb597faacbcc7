/** The parts of a world's archive as their editors and their checks name them, in the order in which they are written. */
export const archiveParts = {
  worldName: '世界名称',
  overview: '世界概览',
  rules: '规则体系',
  geography: '地理状态',
  era: '时代背景',
}
export type ArchiveSections = Record<keyof typeof archiveParts, string>

const partNames = Object.entries(archiveParts) as [keyof ArchiveSections, string][]
const keysByLabel: Record<string, keyof ArchiveSections> = {
  ...Object.fromEntries(partNames.map(([key, name]) => [name, key])),
  时代背景设定: 'era',
}
const label = new RegExp(`【(${Object.keys(keysByLabel).join('|')})】`)

export const emptyArchive = (): ArchiveSections => ({
  worldName: '',
  overview: '',
  rules: '',
  geography: '',
  era: '',
})

export const isBlank = (sections: ArchiveSections) => !Object.values(sections).some((text) => text.trim())

/** Of a part that is written twice the last one counts; what stands before the first belongs to none. */
export function parseWorldArchive(text: string) {
  const sections = emptyArchive()
  const [, ...pieces] = text.split(label)
  for (let at = 0; at < pieces.length; at += 2) sections[keysByLabel[pieces[at]!]!] = pieces[at + 1]!.trim()
  return sections
}

/** A text that the service has written is never lost, not even one that names no parts. */
export function readWrittenArchive(text: string) {
  const sections = parseWorldArchive(text)
  return isBlank(sections) ? { ...sections, overview: text.trim() } : sections
}

export const buildWorldArchive = (sections: ArchiveSections) =>
  partNames
    .filter(([key]) => sections[key])
    .map(([key, name]) => `【${name}】\n${sections[key]}`)
    .join('\n\n')
