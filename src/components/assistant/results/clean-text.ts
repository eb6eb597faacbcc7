const cjk = String.raw`\u2E80-\u2FDF\u3005-\u3007\u3021-\u3029\u3038-\u303B\u3400-\u4DBF\u4E00-\u9FFF\uF900-\uFAFF\u{20000}-\u{33FFF}`
/**
 * Matches the # signs in front of a Markdown heading. AI often leaves out the space after them, so Chinese text may
 * follow directly.
 */
export const headingPattern = String.raw`^[ \t]{0,3}(#{1,6})(?:[ \t]+|(?=[${cjk}]))`

/**
 * Patterns for Markdown and notes of the AI, each with the text that replaces them. They are applied in this order.
 * They contain no look-behind, because older phones do not support it.
 */
const replacements: [pattern: RegExp, replacement: string | ((...found: string[]) => string)][] = [
  // Notes in which the AI names its source, such as 【大纲：…】.
  [/【\s*(?:前文|大纲|角色|剧情线|线索进展|伏笔)\s*[：:]\s*[^】\r\n]+】/g, ''],
  // Links are replaced by their text. A number stays in brackets: it is a citation.
  [
    /\[([^\]\n]+)\]\(https?:\/\/[^\s)]+\)/g,
    (_link, label = '') => (/^\d+$/.test(label) ? `[${label}]` : label),
  ],
  [new RegExp(headingPattern, 'gmu'), ''],
  [/(\*\*|__)(\S(?:[^\r\n]*?\S)??)\1/g, '$2'],
  [/(^|[^\w*])\*([^\s*](?:[^*\r\n]*[^\s*])?)\*(?![\w*])/g, '$1$2'],
  [/(^|[^\w])_([^\s_](?:[^_\r\n]*[^\s_])?)_(?!\w)/g, '$1$2'],
  [/(^|[^`])`([^`\n]+)`(?!`)/g, '$1$2'],
  [/\*{2,}|#{3,}/g, ''],
  [/【(?:前文|大纲|角色|人物|线索|资料|伏笔)[：:][^】]*】/g, ''],
]

/** Returns a text of the AI without its Markdown, as the user should see it. */
export const cleanInlineText = (text: unknown): string =>
  typeof text === 'string'
    ? replacements
        .reduce((rest, [pattern, replacement]) => rest.replace(pattern, replacement as string), text)
        .trim()
    : ''
