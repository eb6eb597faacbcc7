import { expect, test } from 'vitest'
import { cleanInlineText } from './clean-text'
import { parseResultCards, splitTableRow } from './read-cards'

test.each([
  ['a note in which AI names its source is left out', '【前文：他推开门】他走进院子', '他走进院子'],
  [
    'a note in which AI names its source is left out even if it has several lines',
    '风起【资料：多行\n说明】云涌',
    '风起云涌',
  ],
  [
    'links are replaced by their text, and the number of a source stays in brackets',
    '见[3](https://a.example/x)与[驿站制度](http://b.example)',
    '见[3]与驿站制度',
  ],
  [
    'the signs for bold, italic and code are left out',
    '**粗**和__粗__，*斜*和_斜_，`码`',
    '粗和粗，斜和斜，码',
  ],
  [
    'asterisks and underscores inside words and calculations stay',
    'a*b*c snake_case_name 2*3',
    'a*b*c snake_case_name 2*3',
  ],
  ['the # signs in front of headings are left out', '## 标题\n###小标题\n#tag', '标题\n小标题\n#tag'],
  ['nothing is left of a text that consists of asterisks', '*'.repeat(30_000), ''],
  [
    'the asterisks in front of a very long text are left out',
    `**${'长'.repeat(30_000)}`,
    '长'.repeat(30_000),
  ],
  ['a missing text becomes an empty one', undefined, ''],
])('when the writing assistant shows a text written by AI, %s', (_, text, read) => {
  expect(cleanInlineText(text)).toBe(read)
})

/** Writes each card as one line: `title[label|text; …]`. */
const brief = (text: string, cards?: unknown) =>
  parseResultCards(text, cards).map(
    ({ title, paragraphs }) =>
      `${title}[${paragraphs.map(({ label, text }) => (label ? `${label}|${text}` : text)).join('; ')}]`,
  )

test.each<[string, string, string[]]>([
  [
    'labelled lines become paragraphs with a label',
    '### 方向一：先压后扬\n**核心**：主角隐忍\n- 代价：失去盟友',
    ['方向一：先压后扬[核心|主角隐忍; 代价|失去盟友]'],
  ],
  [
    'each plot direction becomes a card, and the headings inside it become labels',
    '## 方向一\n### 冲突\n对手提前出手\n# 结果\n两败俱伤\n方向二\n退让',
    ['方向一[冲突|对手提前出手; 结果|两败俱伤]', '方向二[退让]'],
  ],
  [
    'two headings of the same level begin two cards',
    '# 总评\n稳\n# 第二部分\n快',
    ['总评[稳]', '第二部分[快]'],
  ],
  [
    'a sub-heading without text is kept as a label',
    '# 总评\n## 节奏\n## 人物\n立体',
    ['总评[节奏|; 人物|立体]'],
  ],
  [
    'a list of references in the middle is left out',
    '参考资料：\n- [1](https://a.example)\n正文\n## 方向二\n退让',
    ['方向二[退让]'],
  ],
  [
    'a list of references at the end is left out, with its sub-headings',
    '# 驿站\n马递[1]\n## 来源列表（网页）\n某站\n### 更多\n某书',
    ['驿站[马递[1]]'],
  ],
  [
    'numbered items keep their numbers',
    '1. 冲突：升级\n2. 压缩开头\n3、收尾',
    ['[1. 冲突|升级; 2.|压缩开头; 3、|收尾]'],
  ],
  [
    'each row of a table becomes a paragraph with the titles of the columns',
    '| 维度 | 建议 |\n| --- | :---: |\n| 节奏 | 压缩开头 |\n| | 留白 |\n完',
    ['[维度：节奏\n建议：压缩开头; 维度\n建议：留白; 完]'],
  ],
  [
    'a table without rows is shown as the titles of its columns',
    '| 维度 | 建议 |\n| --- | --- |',
    ['[维度 · 建议]'],
  ],
  [
    'the colon in a web address does not end a label',
    'https://a.example/x\n\n网址：https://b.example',
    ['[https://a.example/x; 网址|https://b.example]'],
  ],
  ['a long bold line is text, not a heading', `**${'长'.repeat(56)}**`, [`[${'长'.repeat(56)}]`]],
  ['a short bold line is a heading', '**节奏：**\n偏慢', ['节奏[偏慢]']],
  [
    'a line that begins with # inside a code block is no heading',
    '```\n# 不是标题\n\n~~~\n```\n后文',
    ['[不是标题\n\n~~~; 后文]'],
  ],
  [
    'a paragraph of several lines stays together, and a horizontal rule is left out',
    '甲\r\n乙\r丙\n---\n丁',
    ['[甲\n乙\n丙; 丁]'],
  ],
  ['white space alone becomes no card', ' \n ', []],
])('when a result of the writing assistant is divided into cards, %s', (_, text, cards) => {
  expect(brief(text)).toEqual(cards)
})

test('if the service sends a result as titled cards, the writing assistant shows them instead of the text, but hides the card with references', () => {
  const card = (title: string, text: string) => ({
    title,
    paragraphs: [{ label: '**要点**', text }, null, {}],
  })
  expect(brief('# 文\n本', [null, card('方向一', '退'), card('参考资料', '某站'), card('空', '')])).toEqual([
    '方向一[要点|退]',
  ])
  expect(brief('# 文\n本', [card('参考资料', '某站')])).toEqual([])
  expect(brief('# 文\n本', [card('空', '')])).toEqual(['文[本]'])
})

test('an escaped vertical bar in a table row does not begin a new cell', () => {
  expect(splitTableRow('| 甲\\|乙 | 丙 |')).toEqual(['甲|乙', '丙'])
  expect(splitTableRow('没有表格')).toEqual([])
})
