import { expect, it } from 'vitest'
import { parseTitleRecommendation, readRecommendation } from './title-recommendation'

it.each([
  ['a name in 【】 is the speaker', '【林】强烈推荐使用《长夜》这个书名，因为它应景', '林', '它应景'],
  [
    '林强烈推荐 (Lin strongly recommends) is misread as a speaker named 林强烈 if there are no 【】 around the name',
    '林强烈推荐使用《长夜》，因为它应景',
    '林强烈',
    '它应景',
  ],
  ['a name without 【】 is found, and so is a reason without 因为', '林推荐使用《长夜》 够冷', '林', '够冷'],
  [
    'a sentence without a title in 《》 counts as the reason as a whole, and the speaker stays empty',
    '林说：推荐使用长夜',
    '',
    '林说：推荐使用长夜',
  ],
  ['both stay empty if the sentence is missing', undefined, '', ''],
])(
  'when a character recommends a title and the sentence is split into speaker and reason, %s',
  (_, expression, speaker, reason) => {
    expect(parseTitleRecommendation(expression)).toEqual({ speaker, reason })
  },
)

it.each([
  [
    'the word 强烈 (strongly) is not taken for a part of the name if the service also sends the name separately',
    '林',
    '林强烈推荐使用《长夜》这个书名, 因为它应景',
    '林',
    '它应景',
  ],
  [
    'the reason is found even if the name in the sentence stands in 【】',
    '林',
    '【林】推荐使用《长夜》，因为它应景',
    '林',
    '它应景',
  ],
  [
    'the name that the service sends separately is shown, even if the sentence contains another name',
    '沈渡',
    '林推荐使用《长夜》，因为它应景',
    '沈渡',
    '它应景',
  ],
  [
    'the name is taken from the sentence if the service does not send it separately',
    '',
    '林推荐使用《长夜》，因为它应景',
    '林',
    '它应景',
  ],
])('when a character recommends a book title in a sentence, %s', (_, speaker, expression, shown, reason) => {
  expect(readRecommendation({ title: '长夜', speaker, expression })).toEqual({ speaker: shown, reason })
})
