import { flushPromises, mount } from '@vue/test-utils'
import { beforeEach, expect, it, vi } from 'vitest'
import { api } from '@/api'
import { showToast } from '@/platform/dialogs'
import { setStorage } from '@/platform/storage'
import ManualShortStoryForm from './manual-short-story-form.vue'

vi.mock('@/api', () => ({ api: { createNovel: vi.fn(), getNovels: vi.fn() } }))
vi.mock('@/platform/dialogs', () => ({ showToast: vi.fn() }))

const createNovel = vi.mocked(api.createNovel)

beforeEach(() => {
  vi.resetAllMocks()
  setStorage('token', 't')
  vi.mocked(api.getNovels).mockResolvedValue({ code: 200, data: [] })
})

async function fillIn(gender?: string) {
  const form = mount(ManualShortStoryForm, { props: { gender } })
  const [title, category] = form.findAll('input')
  await title.setValue(' 归舟 ')
  await category.setValue('悬疑')
  const submit = async () => {
    await form.findAll('button')[1].trigger('click')
    await flushPromises()
  }
  return { form, title, submit }
}

it.each([
  [
    'the service reports success but sends no story',
    { code: 200, msg: '创建成功', data: {} },
    '创建失败，请重试',
  ],
  ['the service refuses its title', { code: 4003, msg: '作品名称包含敏感内容' }, '作品名称包含敏感内容'],
  ['the service has an error', new Error('HTTP 502'), '创建失败，请重试'],
  ['the network fails', new Error('您的网络遇到问题，请刷新后重试'), '您的网络遇到问题，请刷新后重试'],
])(
  'if a story cannot be created because %s, the user sees a message and can try again',
  async (_, answer, text) => {
    const { form, title, submit } = await fillIn()
    createNovel.mockImplementation(async () => {
      if (answer instanceof Error) throw answer
      return answer
    })
    await submit()
    expect(showToast).toHaveBeenCalledExactlyOnceWith(text)
    expect(form.emitted('created')).toBeUndefined()
    expect(title.element.disabled).toBe(false)
    expect(title.element.value).toBe(' 归舟 ')
  },
)

it('a second tap on the create button opens the story that was just created instead of creating another', async () => {
  const { form, submit } = await fillIn('female')
  createNovel.mockResolvedValue({ code: 200, data: { novel_id: 7, id: 1 } })
  await submit()
  await submit()
  expect(form.emitted('created')).toEqual([[7], [7]])
  expect(createNovel).toHaveBeenCalledExactlyOnceWith({
    type: 'short',
    is_short: 1,
    manual_writing: true,
    title: '归舟',
    category: '悬疑',
    gender: 'female',
  })
})

it('if the service creates a story but sends no id, the next tap finds this story instead of creating another', async () => {
  const { form, submit } = await fillIn()
  createNovel.mockResolvedValue({ code: 200, msg: 'ok' })
  await submit()
  vi.mocked(api.getNovels).mockResolvedValue({ code: 200, data: [{ id: 7, title: '归舟' }] })
  await submit()
  expect(form.emitted('created')).toEqual([[7]])
  expect(createNovel).toHaveBeenCalledOnce()
})

it.each([{ isComposing: true }, { keyCode: 229 }])(
  'pressing Enter to choose a word while typing Chinese does not create the story: %o',
  async (key) => {
    const { form } = await fillIn()
    const category = form.findAll('input')[1].element
    const press = (init = {}) =>
      category.dispatchEvent(new KeyboardEvent('keydown', { key: 'Enter', ...init }))
    press(key)
    expect(createNovel).not.toHaveBeenCalled()
    press()
    expect(createNovel).toHaveBeenCalledOnce()
  },
)
