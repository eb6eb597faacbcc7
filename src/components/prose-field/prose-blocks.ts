const blockLength = 2000

/** Browsers do not show an empty line at the end of a block unless a `<br>` follows. */
function createBlock(text: string) {
  const element = document.createElement('div')
  element.append(text)
  if (text === '' || text.endsWith('\n')) element.append(document.createElement('br'))
  return element
}

/** Divides a text into blocks of about 2000 letters. Each block ends at the end of a line. */
export function createBlocks(text: string): HTMLElement[] {
  const blocks = []
  let start = 0
  while (start <= text.length) {
    const lineEnd = text.indexOf('\n', start + blockLength)
    const end = lineEnd < 0 ? text.length : lineEnd
    blocks.push(createBlock(text.slice(start, end)))
    start = end + 1
  }
  return blocks
}

const charactersOf = (node: Node): string =>
  node.nodeName === 'BR'
    ? '\n'
    : node instanceof Text
      ? node.data
      : [...node.childNodes].map(charactersOf).join('')

/**
 * Returns the text of each block. Usually each block is a `div`. While the user edits, browsers may put text and
 * other elements between two `div`s: everything between them counts as one block.
 */
function readBlockTexts(nodes: Iterable<Node>, read = charactersOf): string[] {
  const blocks: string[] = []
  let isLoose = false
  for (const node of nodes) {
    const isBlock = node.nodeName === 'DIV'
    if (isLoose && !isBlock) blocks.push(blocks.pop() + read(node))
    else blocks.push(read(node))
    isLoose = !isBlock
  }
  return blocks
}

const withoutFinalBreak = (characters: string) => characters.replace(/\n$/, '')

/** Returns the text as the user sees it, even if the browser has rearranged the blocks during editing. */
export const textIn = (root: HTMLElement): string =>
  readBlockTexts(root.childNodes).map(withoutFinalBreak).join('\n')

/** Returns the text in `parent` before a position in the document. */
function charactersBefore(parent: Node, node: Node, offset: number): string {
  if (parent === node && parent instanceof Text) return parent.data.slice(0, offset)
  const children = [...parent.childNodes]
  const index = parent === node ? offset : children.findIndex((child) => child.contains(node))
  const before = children.slice(0, index).map(charactersOf).join('')
  return parent === node ? before : before + charactersBefore(children[index]!, node, offset)
}

/** Converts a position in the document into an offset in the text. */
export function textOffset(root: HTMLElement, node: Node, offset: number): number {
  const children = [...root.childNodes]
  if (node === root) return children[offset] ? textOffset(root, children[offset]!, 0) : textIn(root).length
  const index = children.findIndex((child) => child.contains(node))
  const before = readBlockTexts(children.slice(0, index + 1), (child) =>
    child === children[index] ? charactersBefore(child, node, offset) : charactersOf(child),
  )
  const blockStart = before.pop()!
  const wholeBlock = readBlockTexts(children)[before.length]!
  const start = before.reduce((sum, block) => sum + withoutFinalBreak(block).length + 1, 0)
  return start + Math.min(blockStart.length, withoutFinalBreak(wholeBlock).length)
}

/**
 * Finds the blocks that have to be replaced to show a new text: those from `first` to the one before `afterLast`.
 * `changed` is the text that replaces them.
 */
function findChange(blocks: string[], text: string) {
  let [first, start] = [0, 0]
  while (first < blocks.length && text.startsWith(`${blocks[first]}\n`, start))
    start += blocks[first++]!.length + 1
  let [afterLast, end] = [blocks.length, text.length]
  while (afterLast > first && text.slice(start, end).endsWith(`\n${blocks[afterLast - 1]}`))
    end -= blocks[--afterLast]!.length + 1
  return { first, afterLast, changed: text.slice(start, end) }
}

function commonEndLength(one: string, other: string): number {
  const maxLength = Math.min(one.length, other.length)
  let length = 0
  while (length < maxLength && one.at(-1 - length) === other.at(-1 - length)) length++
  return length
}

/** Returns a range that ends at `offset`. It begins at the start of the block in which the offset lies. */
export function rangeTo(blocks: HTMLElement[], offset: number): Range {
  const [block, ...others] = blocks as [HTMLElement, ...HTMLElement[]]
  const { length } = block.firstChild as Text
  if (offset > length) return rangeTo(others, offset - length - 1)
  const range = document.createRange()
  range.setStart(block, 0)
  range.setEnd(block.firstChild!, offset)
  return range
}

/** Shows a new text by replacing only the blocks that differ. The returned range ends where the change ends. */
export function changeBlocks(root: HTMLElement, text: string): Range {
  const isLoose = [...root.childNodes].some(({ nodeName }) => nodeName !== 'DIV')
  if (isLoose) root.replaceChildren(...createBlocks(textIn(root)))
  const oldBlocks = [...root.children]
  const texts = oldBlocks.map((block) => withoutFinalBreak(charactersOf(block)))
  const { first, afterLast, changed } = findChange(texts, text)
  const blocks = createBlocks(changed)
  oldBlocks.slice(first, afterLast).forEach((block) => block.remove())
  blocks.forEach((block) => root.insertBefore(block, oldBlocks[afterLast] ?? null))
  return rangeTo(blocks, changed.length - commonEndLength(texts.slice(first, afterLast).join('\n'), changed))
}
