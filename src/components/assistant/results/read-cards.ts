import { cleanInlineText, headingMark } from './clean-text'

export interface CardParagraph {
  label: string
  text: string
}
/** Titled advice of the assistant. */
export interface AssistantCard {
  title: string
  paragraphs: CardParagraph[]
}

interface Heading {
  title: string
  /** 1 to 6 by its marks, 7 for a bold line. */
  level: number
  /** One of several ways to go on. */
  direction: boolean
}

const numeral = '[一二三四五六七八九十\\d]+'
const directionWords = '方向|走向|写法|方案|路线|路径|分支|选项'
const directionTitle = new RegExp(
  `^(?:[【(（]\\s*)?(?:(?:${directionWords})\\s*${numeral}|第\\s*${numeral}\\s*(?:种|条|个方向))(?=$|[\\s：:｜|、.．—\\-】()（）])`,
)
const boldLine = /^\s*(?:\*\*[^*]+\*\*|__[^_]+__)\s*[：:]?\s*$/
const longestBoldTitle = 55
const marked = new RegExp(`${headingMark}(.*)$`, 'su')

export function detectHeading(line: string): Heading | null {
  const [, marks, rest = ''] = marked.exec(line) ?? []
  const title = cleanInlineText(marks ? rest.replace(/\s+#+\s*$/, '') : line)
  const direction = directionTitle.test(title)
  if (marks || direction) return { title, level: marks?.length ?? 1, direction }
  if (boldLine.test(line) && title.length <= longestBoldTitle)
    return { title: title.replace(/[：:]$/, ''), level: 7, direction: false }
  return null
}

const referenceNames =
  '本次参考资料|参考资料|相关资料列表|关联资料|资料清单|资料来源|来源列表|参考来源|参考文献|引用资料|引用来源|引用列表|参考链接|来源链接|references|sources'
const referenceHeader = new RegExp(
  `^(?:\\d+[.、．]\\s*)?(?:${referenceNames})\\s*(?:[：:]|\\([^()]*\\)|（[^（）]*）)?$`,
  'i',
)
export const isReferenceHeader = (line: string) => referenceHeader.test(line.trim())

export function splitTableRow(line: string): string[] {
  const row = line
    .trim()
    .replace(/^\|\s*/, '')
    .replace(/(^|[^\\])\|$/, '$1')
  const cells: string[] = []
  let isJoined = false
  for (const part of row.split('|')) {
    const cell = part.replace(/\\$/, '')
    if (isJoined) cells[cells.length - 1] += `|${cell}`
    else cells.push(cell)
    isJoined = cell !== part
  }
  return cells.length > 1 ? cells.map(cleanInlineText) : []
}

const labelled =
  /^([A-Za-z0-9\u00C0-\u1FFF\u3040-\uD7FF\uF900-\uFAFF\uFF10-\uFF19\uFF21-\uFF3A\uFF41-\uFF5A（）()、 /]{1,22})\s*[：:](?!\/\/)[ \t]*(.*)$/s
const listItem = /^(?:[-+*•]\s+|(\d+[.)])\s+|(\d+、)\s*)(.+)$/s
const thematicBreak = /^([-*_])(?:\s*\1){2,}$/
const isDelimiter = (cell: string) => /^:?-{3,}:?$/.test(cell)

/** Reads advice line by line. */
class CardReader {
  readonly cards: AssistantCard[] = []
  private card?: AssistantCard
  private head: Heading = { title: '', level: 0, direction: false }
  /** Of a heading inside a card: it belongs to the next paragraph. */
  private label = ''
  private plain: string[] = []
  private fence = ''
  /** A list of references is left out up to the next heading of its rank. */
  private skipped = 0

  constructor(private readonly lines: string[]) {}

  read(): AssistantCard[] {
    for (let at = 0; at < this.lines.length; at++) at += this.readLine(at)
    this.closeParagraph()
    return this.cards
  }

  private add(text: string, label = '') {
    if (!text && !label) return
    if (!this.card) this.cards.push((this.card = { title: '', paragraphs: [] }))
    this.card.paragraphs.push({ label, text })
  }

  private flush() {
    if (!this.plain.length) return
    this.add(this.plain.join('\n').trim(), this.label)
    this.label = ''
    this.plain = []
  }

  /** A label that found no paragraph stands alone. */
  private closeParagraph() {
    this.flush()
    this.add('', this.label)
    this.label = ''
  }

  /** Resolves to the number of lines read beyond this one. */
  private readLine(at: number): number {
    const line = this.lines[at]!
    const trimmed = line.trim()
    const heading = detectHeading(line)
    if (this.skipped && (!heading || heading.level > this.skipped)) return 0
    this.skipped = 0

    const fence = /^(?:`{3,}|~{3,})/.exec(trimmed)?.[0][0] ?? ''
    if (isReferenceHeader(heading?.title || trimmed)) {
      this.flush()
      this.label = ''
      this.skipped = heading?.level ?? 7
    } else if (fence && (!this.fence || this.fence === fence)) {
      this.flush()
      this.fence = this.fence ? '' : fence
    } else if (this.fence) this.plain.push(cleanInlineText(line))
    else if (!trimmed || /^#{1,6}$/.test(trimmed) || thematicBreak.test(trimmed)) this.flush()
    else if (heading?.title) this.readHeading(heading)
    else return this.readTable(at) || this.readText(trimmed)
    return 0
  }

  private readHeading(heading: Heading) {
    this.closeParagraph()
    const { level, direction } = this.head
    const isInside = this.card?.title && !heading.direction && (direction || heading.level > level)
    if (isInside) this.label = heading.title
    else {
      this.cards.push((this.card = { title: heading.title, paragraphs: [] }))
      this.head = heading
    }
  }

  private readTable(at: number): number {
    const names = splitTableRow(this.lines[at]!)
    const rule = splitTableRow(this.lines[at + 1] ?? '')
    if (!names.length || rule.length !== names.length || !rule.every(isDelimiter)) return 0
    this.closeParagraph()
    let end = at + 2
    for (let cells; (cells = splitTableRow(this.lines[end] ?? '')).length; end++)
      this.add(cells.map((cell, index) => [names[index], cell].filter(Boolean).join('：')).join('\n'))
    if (end === at + 2) this.add(names.filter(Boolean).join(' · '))
    return end - at - 1
  }

  private readText(trimmed: string): number {
    const [isItem, numbered, counted, item = trimmed] = listItem.exec(trimmed) ?? []
    const marker = numbered ?? counted ?? ''
    const content = cleanInlineText(item.replace(/^>\s*/, ''))
    const [isLabelled, label = '', value = ''] = labelled.exec(content) ?? []
    if (isItem || isLabelled) {
      this.closeParagraph()
      this.add(isLabelled ? value : content, [marker, label.trim()].filter(Boolean).join(' '))
    } else if (content) this.plain.push(content)
    return 0
  }
}

const listOf = (value: unknown): any[] => (Array.isArray(value) ? value : [])

function readServerCards(cards: unknown): AssistantCard[] {
  return listOf(cards)
    .filter((card) => card && typeof card === 'object')
    .map(({ title, paragraphs }) => ({
      title: cleanInlineText(title),
      paragraphs: listOf(paragraphs)
        .map((paragraph) => ({
          label: cleanInlineText(paragraph?.label),
          text: cleanInlineText(paragraph?.text),
        }))
        .filter(({ label, text }) => label || text),
    }))
    .filter(({ paragraphs }) => paragraphs.some(({ text }) => text))
}

/** Advice as titled cards, without its list of references: those that the service has split, or the text read anew. */
export function parseResultCards(text: unknown, cards?: unknown): AssistantCard[] {
  const given = readServerCards(cards)
  if (given.length) return given.filter(({ title }) => !isReferenceHeader(title))
  return typeof text === 'string' && text.trim() ? new CardReader(text.split(/\r\n?|\n/)).read() : []
}
