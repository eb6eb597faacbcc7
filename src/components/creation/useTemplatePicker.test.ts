import { beforeEach, expect, it, vi } from 'vitest'
import { effectScope } from 'vue'
import { api } from '@/api'
import type { Id } from '@/api/records/reply'
import { createApiError } from '@/api/request-client'
import { showToast } from '@/platform/dialogs'
import { setStorage } from '@/platform/storage'
import { useTemplatePicker } from './useTemplatePicker'

vi.mock('@/api', () => ({ api: { getTemplates: vi.fn(), getTemplate: vi.fn() } }))
vi.mock('@/platform/dialogs', () => ({ showToast: vi.fn() }))

const list = vi.mocked<() => Promise<any>>(api.getTemplates)
const detail = vi.mocked<(id: Id) => Promise<any>>(api.getTemplate)
const templates = [
  { id: 1, name: '甲', category: '悬疑', is_system: '1' },
  { id: 2, name: '乙', category: '玄幻', is_system: 1 },
  { id: 3, name: '丙', category: '悬疑', is_system: 1 },
  { id: 4, name: '丁', category: '自用', is_system: 0 },
  { id: 5, name: '戊', category: '', is_system: 1 },
]

const lost = createApiError({ message: '断', isReplyLost: true })

const picker = () => effectScope().run(useTemplatePicker)!
const settled = () => new Promise((resolve) => setTimeout(resolve))

beforeEach(() => {
  vi.resetAllMocks()
  setStorage('token', 't')
  // The service may send a list as a record with numbers as keys.
  list.mockResolvedValue({ code: 200, data: { ...templates } })
})

it('the template picker shows the templates of the selected source and category, and remembers both after closing', async () => {
  const { open, close, source, category, categories, shownTemplates, selectedId } = picker()
  void open()
  await settled()
  expect(categories.value).toEqual(['悬疑', '玄幻'])
  expect(shownTemplates.value).toEqual([])
  category.value = '悬疑'
  expect(shownTemplates.value.map(({ id }) => id)).toEqual([1, 3])
  selectedId.value = 3

  close()
  list.mockRejectedValue(lost)
  void open()
  await settled()
  expect(showToast).toHaveBeenCalledWith('加载模板失败')
  expect(shownTemplates.value.map(({ id }) => id)).toEqual([1, 3])
  expect(selectedId.value).toBeNull()

  selectedId.value = 3
  source.value = 'custom'
  await settled()
  expect([category.value, selectedId.value]).toEqual(['', null])
  expect(categories.value).toEqual(['自用'])
})

it('for a work for female readers, the template picker leaves out templates for male readers, and the option `keepsCategory` keeps the chosen category when the user switches to custom templates', async () => {
  const readers = [undefined, '', 'male', 'female', 'male, female']
  list.mockResolvedValue({
    code: 200,
    data: readers.map((gender, id) => ({ id, gender, category: '悬疑', is_system: id === 0 ? 0 : 1 })),
  })
  const { open, source, category, shownTemplates } = effectScope().run(() =>
    useTemplatePicker({ readerGender: 'female', keepsCategory: true }),
  )!
  void open()
  await settled()
  category.value = '悬疑'
  expect(shownTemplates.value.map(({ id }) => id)).toEqual([1, 3, 4])
  source.value = 'custom'
  await settled()
  expect(shownTemplates.value.map(({ id }) => id)).toEqual([0])
})

it('the template picker shows why the templates could not be loaded, until a retry succeeds', async () => {
  const { open, load, failure, categories } = picker()
  list.mockRejectedValueOnce(lost)
  void open()
  await settled()
  expect(failure.value).toBe('加载模板失败')
  list.mockResolvedValueOnce({ code: 500, msg: '模板库维护中' })
  await load()
  expect(failure.value).toBe('模板库维护中')
  expect(showToast).not.toHaveBeenCalled()
  await load()
  expect([failure.value, categories.value]).toEqual(['', ['悬疑', '玄幻']])
})

it('a template that the user chooses starts with empty fields, and one with unreadable fields cannot be chosen', async () => {
  const { open, confirm, selectedId, isOpen } = picker()
  const answer = open()
  selectedId.value = 1
  detail.mockResolvedValueOnce({ code: 200, data: { ...templates[0], fields: '[{"field":"主角"' } })
  await confirm()
  expect(showToast).toHaveBeenCalledWith('加载模板失败')
  expect(isOpen.value).toBe(true)

  const fields = '[{"field":"主角","type":"text"},{"field":"谜题"}]'
  detail.mockResolvedValueOnce({ code: 500, data: { ...templates[0], sub_category: '民国', fields } })
  await confirm()
  expect(isOpen.value).toBe(false)
  expect(await answer).toMatchObject({
    template_id: 1,
    category: '悬疑',
    subCategory: '民国',
    template_data: { 主角: '', 谜题: '' },
  })
})

it('if the template picker is closed while a template loads, the template is ignored', async () => {
  const { open, close, confirm, selectedId, loadingChosenTemplate } = picker()
  const first = open()
  selectedId.value = 1
  let arrive!: (reply: object) => void
  detail.mockReturnValueOnce(new Promise((resolve) => (arrive = resolve)))
  const late = confirm()
  close()
  expect(await first).toBeNull()

  const second = open()
  expect(loadingChosenTemplate.value).toBe(false)
  arrive({ code: 200, data: templates[0] })
  await late
  close()
  expect(await second).toBeNull()
})
