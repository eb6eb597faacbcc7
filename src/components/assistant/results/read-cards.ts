import { cleanInlineText, headingPattern } from './clean-text'

export interface CardParagraph {
  label: string
  text: string
}
/** A piece of advice from the AI, with its title. */
export interface AssistantCard {
  title: string
  paragraphs: CardParagraph[]
}

interface Heading {
  title: string
  /**
   * The number of # signs in front of the heading. A heading without # signs has level 1 if it names a direction (see
   * `isDirection`), and level 7 if it is a line in bold.
   */
  level: number
  /** Whether the heading names one of several ways to continue the story, such as 方向一. */
  isDirection: boolean
}

const numeral = '[一二三四五六七八九十\\d]+'
const directionWords = '方向|走向|写法|方案|路线|路径|分支|选项'
const directionTitle = new RegExp(
  `^(?:[【(（]\\s*)?(?:(?:${directionWords})\\s*${numeral}|第\\s*${numeral}\\s*(?:种|条|个方向))(?=$|[\\s：:｜|、.．—\\-】()（）])`,
)
const boldLine = /^\s*(?:\*\*[^*]+\*\*|__[^_]+__)\s*[：:]?\s*$/
const maxBoldTitleLength = 55
const headingLine = new RegExp(`${headingPattern}(.*)$`, 'su')

export function detectHeading(line: string): Heading | null {
  const [, marks, rest = ''] = headingLine.exec(line) ?? []
  const title = cleanInlineText(marks ? rest.replace(/\s+#+\s*$/, '') : line)
  const isDirection = directionTitle.test(title)
  if (marks || isDirection) return { title, level: marks?.length ?? 1, isDirection }
  if (boldLine.test(line) && title.length <= maxBoldTitleLength)
    return { title: title.replace(/[：:]$/, ''), level: 7, isDirection: false }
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

const labelledText =
  /^([A-Za-z0-9\u00C0-\u1FFF\u3040-\uD7FF\uF900-\uFAFF\uFF10-\uFF19\uFF21-\uFF3A\uFF41-\uFF5A（）()、 /]{1,22})\s*[：:](?!\/\/)[ \t]*(.*)$/s
const listItem = /^(?:[-+*•]\s+|(\d+[.)])\s+|(\d+、)\s*)(.+)$/s
const thematicBreak = /^([-*_])(?:\s*\1){2,}$/
const isDelimiter = (cell: string) => /^:?-{3,}:?$/.test(cell)

/** Reads a text of the AI line by line, and divides it into cards. */
class CardReader {
  readonly cards: AssistantCard[] = []
  private card?: AssistantCard
  private cardHeading: Heading = { title: '', level: 0, isDirection: false }
  /** The last heading inside the current card. It becomes the label of the next paragraph. */
  private nextLabel = ''
  private paragraphLines: string[] = []
  private fence = ''
  /**
   * AI may add a list of references, which is skipped. This is the level of the list's heading, such as 2 for `##`,
   * or 0 outside of such a list. The list ends at the next heading whose level is not greater than this number.
   */
  private skippedLevel = 0

  constructor(private readonly lines: string[]) {}

  read(): AssistantCard[] {
    for (let lineIndex = 0; lineIndex < this.lines.length; lineIndex++) lineIndex += this.readLine(lineIndex)
    this.closeParagraph()
    return this.cards
  }

  private addToCard(text: string, label = '') {
    if (!text && !label) return
    if (!this.card) this.cards.push((this.card = { title: '', paragraphs: [] }))
    this.card.paragraphs.push({ label, text })
  }

  private addCollectedLines() {
    if (!this.paragraphLines.length) return
    this.addToCard(this.paragraphLines.join('\n').trim(), this.nextLabel)
    this.nextLabel = ''
    this.paragraphLines = []
  }

  /**
   * Ends the current paragraph. If no paragraph has followed the last heading, the heading is added to the card on
   * its own.
   */
  private closeParagraph() {
    this.addCollectedLines()
    this.addToCard('', this.nextLabel)
    this.nextLabel = ''
  }

  /** Reads a line, and returns how many further lines were read with it, such as the rows of a table. */
  private readLine(lineIndex: number): number {
    const line = this.lines[lineIndex]!
    const trimmed = line.trim()
    const heading = detectHeading(line)
    if (this.skippedLevel && (!heading || heading.level > this.skippedLevel)) return 0
    this.skippedLevel = 0

    const fence = /^(?:`{3,}|~{3,})/.exec(trimmed)?.[0][0] ?? ''
    if (isReferenceHeader(heading?.title || trimmed)) {
      this.addCollectedLines()
      this.nextLabel = ''
      this.skippedLevel = heading?.level ?? 7
    } else if (fence && (!this.fence || this.fence === fence)) {
      this.addCollectedLines()
      this.fence = this.fence ? '' : fence
    } else if (this.fence) this.paragraphLines.push(cleanInlineText(line))
    else if (!trimmed || /^#{1,6}$/.test(trimmed) || thematicBreak.test(trimmed)) this.addCollectedLines()
    else if (heading?.title) this.readHeading(heading)
    else return this.readTable(lineIndex) || this.readText(trimmed)
    return 0
  }

  private readHeading(heading: Heading) {
    this.closeParagraph()
    const { level, isDirection } = this.cardHeading
    const isInside = this.card?.title && !heading.isDirection && (isDirection || heading.level > level)
    if (isInside) this.nextLabel = heading.title
    else {
      this.cards.push((this.card = { title: heading.title, paragraphs: [] }))
      this.cardHeading = heading
    }
  }

  private readTable(lineIndex: number): number {
    const columnNames = splitTableRow(this.lines[lineIndex]!)
    const delimiters = splitTableRow(this.lines[lineIndex + 1] ?? '')
    if (!columnNames.length || delimiters.length !== columnNames.length || !delimiters.every(isDelimiter))
      return 0
    this.closeParagraph()
    let end = lineIndex + 2
    for (let cells; (cells = splitTableRow(this.lines[end] ?? '')).length; end++)
      this.addToCard(
        cells.map((cell, index) => [columnNames[index], cell].filter(Boolean).join('：')).join('\n'),
      )
    if (end === lineIndex + 2) this.addToCard(columnNames.filter(Boolean).join(' · '))
    return end - lineIndex - 1
  }

  private readText(trimmed: string): number {
    const [isItem, westernMarker, chineseMarker, item = trimmed] = listItem.exec(trimmed) ?? []
    const marker = westernMarker ?? chineseMarker ?? ''
    const content = cleanInlineText(item.replace(/^>\s*/, ''))
    const [isLabelled, label = '', value = ''] = labelledText.exec(content) ?? []
    if (isItem || isLabelled) {
      this.closeParagraph()
      this.addToCard(isLabelled ? value : content, [marker, label.trim()].filter(Boolean).join(' '))
    } else if (content) this.paragraphLines.push(content)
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

/**
 * Returns advice of the AI as cards, without its list of references. Uses `cards`, which the service may have sent,
 * and otherwise divides `text` into cards.
 */
export function parseResultCards(text: unknown, cards?: unknown): AssistantCard[] {
  const serverCards = readServerCards(cards)
  if (serverCards.length) return serverCards.filter(({ title }) => !isReferenceHeader(title))
  return typeof text === 'string' && text.trim() ? new CardReader(text.split(/\r\n?|\n/)).read() : []
}
