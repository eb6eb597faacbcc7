import { expect, test } from 'vitest'
import { readComparison } from './comparison'
import { judgementStore } from './judgement-store'
import { radarPoints } from './radar'
import { readReview } from './review'

const fence = '```'

test.each([
  ['a JSON object', { 最终结语: '可以发布' }, { closing: '可以发布' }],
  [
    'JSON in a code block, with comments, surplus commas and a line break in a string',
    `好的：\n${fence}json\n{ "总体评价": "见 https://a.example/b, }\n稳", // 总评\n "优点亮点": ["对白", /* 还有 */], }\n${fence}`,
    { judgement: '见 https://a.example/b, } 稳', strengths: ['对白'] },
  ],
  [
    'numbers, percentages and texts as scores',
    { AI特征占比: 0, 人工特征占比: '100%', 综合评分: '很高' },
    { aiShare: 0, humanShare: 100, score: undefined },
  ],
  ['plain text', '很好', { judgement: '很好', score: undefined, closing: undefined }],
])('a review can be read if AI replies with %s', (_, reply, read) =>
  expect(readReview(reply)).toMatchObject(read),
)

test.each<[string, unknown]>([
  ['missing', undefined],
  ['empty (null)', null],
  ['only a number', 7],
  ['an empty list', []],
  ['a list of texts', ['稿']],
  ['an object without fields', {}],
  ['an object whose fields are all empty', { 综合评分: '', 优点亮点: [] }],
  ['cut off in the middle', '{"综合评分": 8'],
  ['an error page', '<p>502</p>'],
])('no review is shown if the reply of AI is %s', (_, reply) => expect(readReview(reply)).toBeUndefined())

test('a review has a chart only if the reply of AI contains scores for it', () => {
  const radar = (当前: unknown) => readReview({ 评分等级: 'A', 六维评分: { 当前, 维度: ['文笔'] } })!.radar
  expect(radar(undefined)).toBeUndefined()
  expect(radar(['无'])).toBeUndefined()
  expect(radar([80])?.labels).toEqual(['文笔', '描写生动', '用词精准', '节奏把控', '情感表达', '画面感'])
})

test.each([
  [
    [85, 82, 84, 88, 86, 83],
    [
      [50, 7.5],
      [91, 29.5],
      [92, 71],
      [50, 94],
      [7, 71.5],
      [8.5, 29.3],
    ],
  ],
  [
    [120, 50, -5, 100, 0, 100, 90],
    [
      [50, 0],
      [75, 37.5],
      [50, 50],
      [50, 100],
      [50, 50],
      [0, 25],
    ],
  ],
  [
    [100, undefined, 100],
    [
      [50, 0],
      [100, 75],
    ],
  ],
])(
  'in a radar chart of the scores %j, scores below 0 or above 100 are drawn at the limit, and missing ones (null) are left out',
  (scores, points) => expect(radarPoints(scores)).toEqual(points),
)

test('when AI has compared two versions of a text, its reply can be read whether it is plain text or has only some of the expected fields', () => {
  expect(readComparison('{"智选结论": {"综合评分": {"版本B": 0}}, "版本A点评": {}}')).toEqual({
    verdict: { scores: { b: 0 } },
  })
  expect(readComparison('版本B更紧凑。')).toEqual({ words: '版本B更紧凑。' })
  for (const broken of ['{"智选结论": ', '<html>', {}, '']) expect(readComparison(broken)).toBeUndefined()
})

test('a user who has paid for a review by AI can read it again without paying, as long as the reviewed text has not changed', () => {
  const subject = { endpointFile: 'chapter.php', idFields: () => ({ chapter_id: 7 }) }
  const text = '潮水'.repeat(50_000)
  judgementStore(subject).store([text], '可以发布')
  const { find } = judgementStore(subject)
  expect([find([text]), find([`${text}。`])]).toEqual(['可以发布', undefined])
  expect(JSON.stringify(localStorage).length).toBeLessThan(500)
})
