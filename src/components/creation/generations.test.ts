import { beforeEach, expect, it, vi } from 'vitest'
import { api } from '@/api'
import { createPaidRequest } from '@/composables/create-paid-request'
import { emptyCreationForm } from './creation-form'
import { generateTemplate, generateTitle } from './generations'
import { blankChoice, type TemplatePiece } from './template-choice'

vi.mock('@/api', () => ({ api: { autoSelectTemplateStream: vi.fn(), generateTitleStream: vi.fn() } }))

const templateStream = vi.mocked(api.autoSelectTemplateStream)
const titleStream = vi.mocked(api.generateTitleStream)
const mystery = { id: 1, name: '旧案迷踪', category: '悬疑', sub_category: '民国' }
const incomplete = '未收到完整的生成结果，请重试'

const paidRequest = createPaidRequest({ kind: 'template', subject: 1, isWanted: () => true })
const written = () => ({
  ...emptyCreationForm(),
  key: 1,
  idea: '守灯人',
  ...blankChoice(mystery),
  template_data: { 主角: '沈渡' },
  title: '南墙',
})

beforeEach(() => void vi.resetAllMocks())

function deliverTemplate(pieces: TemplatePiece[], failure?: Error) {
  templateStream.mockImplementation(async (_, onTemplate) => {
    pieces.forEach((piece) => onTemplate?.(piece as never))
    if (failure) throw failure
  })
}

it.each<[string, TemplatePiece[], object]>([
  [
    'its fields are filled in one after the other, and a later value replaces an earlier one of the same field',
    [{ template: mystery, template_data: { 主角: '甲', 谜题: '灯' } }, { template_data: '{"主角":"乙"}' }],
    { template_id: 1, category: '悬疑', subCategory: '民国', template_data: { 主角: '乙', 谜题: '灯' } },
  ],
  [
    'the template is still used if the values of its fields cannot be read',
    [{ template: mystery, template_data: { 主角: '甲' } }, { template_data: '{"主角":' }],
    { template_id: 1, template_data: {} },
  ],
  [
    'a template without a category uses its name as the category',
    [{ template: { id: 7, name: '无名', category: '' } }],
    { template_id: 7, category: '无名', subCategory: '', template_data: {} },
  ],
  [
    'an empty message after the template changes nothing',
    [
      { template: mystery, template_data: { 主角: '甲' } },
      { template: [] as never, template_data: [] as never },
    ],
    { template_id: 1, category: '悬疑', template_data: { 主角: '甲' } },
  ],
  [
    'the values of its fields are kept even if they arrive before the template itself',
    [{ template_data: { 主角: '甲' } }, { template: mystery }],
    { template_id: 1, template_data: { 主角: '甲' } },
  ],
  [
    'its fields are also filled in if the service sends their values as a part of the template',
    [{ template: { ...mystery, template_data: { 主角: '甲' } } }],
    { template_id: 1, template_data: { 主角: '甲' } },
  ],
  [
    'a number that AI has written into one of its fields is kept as text',
    [{ template: mystery, template_data: '{"level":"3"}' }],
    { template_id: 1, template_data: { level: '3' } },
  ],
])('when AI suggests a template for a story, %s', async (_, pieces, result) => {
  const form = { ...emptyCreationForm(), idea: '守灯人' }
  deliverTemplate(pieces)
  await generateTemplate(form, paidRequest)
  expect(form).toMatchObject(result)
  expect(form.template_data).toEqual((result as typeof form).template_data)
})

it('the previous template stays until AI sends a new one, and returns if AI fails halfway', async () => {
  const form = written()
  let during: unknown
  templateStream.mockImplementation(async () => {
    during = structuredClone(form)
  })
  await expect(generateTemplate(form, paidRequest)).rejects.toThrow(incomplete)
  expect(during).toEqual(written())
  deliverTemplate([{ template: { id: 2, name: '半截' } }], new Error('断'))
  await expect(generateTemplate(form, paidRequest)).rejects.toThrow('断')
  expect(form).toEqual(written())
})

it('a title written by AI appears piece by piece, and the previous title returns if AI fails', async () => {
  const form = written()
  const seen: string[] = []
  const deliver = (pieces: string[], failure?: Error) =>
    titleStream.mockImplementation(async (_, onContent) => {
      seen.push(form.title)
      for (const piece of pieces) {
        onContent?.(piece)
        seen.push(form.title)
      }
      if (failure) throw failure
    })

  deliver(['长夜', '灯火'])
  await generateTitle(form, paidRequest)
  expect(seen).toEqual(['南墙', '长夜', '长夜灯火'])
  deliver(['渡'], new Error('断'))
  await expect(generateTitle(form, paidRequest)).rejects.toThrow('断')
  deliver([' '])
  await expect(generateTitle(form, paidRequest)).rejects.toThrow(incomplete)
  expect(form.title).toBe('长夜灯火')
})
