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

/** The text as it is seen, whatever the browser has made of the blocks while it was edited. */
export function textIn(root: HTMLElement): string {
  const blocks: string[] = []
  let isLoose = false
  for (const node of root.childNodes) {
    const characters = charactersOf(node)
    const isBlock = node.nodeName === 'DIV'
    if (isLoose && !isBlock) blocks.push(blocks.pop() + characters)
    else blocks.push(characters)
    isLoose = !isBlock
  }
  return blocks.map((characters) => characters.replace(/\n$/, '')).join('\n')
}
