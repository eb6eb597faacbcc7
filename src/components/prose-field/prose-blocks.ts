const blockLength = 2000

/** A line break that ends a block shows nothing: an empty line takes an element to be seen. */
function block(text: string) {
  const element = document.createElement('div')
  element.append(text)
  if (text === '' || text.endsWith('\n')) element.append(document.createElement('br'))
  return element
}

/** The text in blocks that end where a line ends. */
export function blocksOf(text: string): HTMLElement[] {
  const blocks = []
  let start = 0
  while (start <= text.length) {
    const lineEnd = text.indexOf('\n', start + blockLength)
    const end = lineEnd < 0 ? text.length : lineEnd
    blocks.push(block(text.slice(start, end)))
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

/** Blocks, and what a browser has put between them while they were edited: that is one block as long as it goes on. */
function readBlocks(nodes: Iterable<Node>, read = charactersOf): string[] {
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

const withoutEnd = (characters: string) => characters.replace(/\n$/, '')

/** The text as it is seen, whatever the browser has made of the blocks while it was edited. */
export const textIn = (root: HTMLElement): string => readBlocks(root.childNodes).map(withoutEnd).join('\n')

/** The characters in front of a place in the document. */
function charactersBefore(parent: Node, node: Node, offset: number): string {
  if (parent === node && parent instanceof Text) return parent.data.slice(0, offset)
  const children = [...parent.childNodes]
  const at = parent === node ? offset : children.findIndex((child) => child.contains(node))
  const before = children.slice(0, at).map(charactersOf).join('')
  return parent === node ? before : before + charactersBefore(children[at]!, node, offset)
}

/** Where a place in the document lies in the text. */
export function offsetIn(root: HTMLElement, node: Node, offset: number): number {
  const children = [...root.childNodes]
  if (node === root) return children[offset] ? offsetIn(root, children[offset]!, 0) : textIn(root).length
  const at = children.findIndex((child) => child.contains(node))
  const before = readBlocks(children.slice(0, at + 1), (child) =>
    child === children[at] ? charactersBefore(child, node, offset) : charactersOf(child),
  )
  const own = before.pop()!
  const whole = readBlocks(children)[before.length]!
  const start = before.reduce((sum, block) => sum + withoutEnd(block).length + 1, 0)
  return start + Math.min(own.length, withoutEnd(whole).length)
}

/** The blocks between those at both ends that still hold what they held, and the text that belongs there. */
function findChange(blocks: string[], text: string) {
  let [first, start] = [0, 0]
  while (first < blocks.length && text.startsWith(`${blocks[first]}\n`, start))
    start += blocks[first++]!.length + 1
  let [last, end] = [blocks.length, text.length]
  while (last > first && text.slice(start, end).endsWith(`\n${blocks[last - 1]}`))
    end -= blocks[--last]!.length + 1
  return { first, last, changed: text.slice(start, end) }
}

function commonEnd(one: string, other: string): number {
  const longest = Math.min(one.length, other.length)
  let length = 0
  while (length < longest && one.at(-1 - length) === other.at(-1 - length)) length++
  return length
}

/** From the start of the block that holds this place. */
export function rangeTo(blocks: HTMLElement[], offset: number): Range {
  const [block, ...others] = blocks as [HTMLElement, ...HTMLElement[]]
  const { length } = block.firstChild as Text
  if (offset > length) return rangeTo(others, offset - length - 1)
  const range = document.createRange()
  range.setStart(block, 0)
  range.setEnd(block.firstChild!, offset)
  return range
}

/** Draws only those blocks anew in which the text differs. The range ends with the change. */
export function changeBlocks(root: HTMLElement, text: string): Range {
  const isLoose = [...root.childNodes].some(({ nodeName }) => nodeName !== 'DIV')
  if (isLoose) root.replaceChildren(...blocksOf(textIn(root)))
  const old = [...root.children]
  const texts = old.map((block) => withoutEnd(charactersOf(block)))
  const { first, last, changed } = findChange(texts, text)
  const blocks = blocksOf(changed)
  old.slice(first, last).forEach((block) => block.remove())
  blocks.forEach((block) => root.insertBefore(block, old[last] ?? null))
  return rangeTo(blocks, changed.length - commonEnd(texts.slice(first, last).join('\n'), changed))
}
