import { flushPromises, mount, type VueWrapper } from '@vue/test-utils'
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest'
import { pressBack } from './back'
import DialogHost from './DialogHost.vue'
import {
  hideLoading,
  hideIconToast,
  showActionSheet,
  showGlobalToast,
  showLoading,
  showModal,
  showToast,
  type ToastOptions,
} from './dialogs'

let host: VueWrapper
beforeEach(() => {
  vi.useFakeTimers()
  host = mount(DialogHost, { attachTo: document.body })
})
afterEach(() => {
  vi.runAllTimers()
  hideLoading()
  host.unmount()
  vi.useRealTimers()
})
const after = async (time: number) => {
  vi.advanceTimersByTime(time)
  await flushPromises()
}
const dialog = () => host.find('[role=dialog]')
const press = (text: string) => {
  const button = host.findAll('button').find((candidate) => candidate.text() === text)
  return button!.attributes('type') === 'submit' ? dialog().trigger('submit') : button!.trigger('click')
}

describe('modal', () => {
  test('several modals are shown one after the other, and each resolves with its own answer', async () => {
    const answers = [
      showModal({ title: '删除', content: '第一行\n第二行' }),
      showModal({ title: '改名', input: { value: '长夜' } }),
      showModal({ content: '完成', showCancel: false, confirmText: '我知道了' }),
    ]
    await after(0)
    expect(host.findAll('[role=dialog]')).toHaveLength(1)
    expect(dialog().text()).toContain('第一行\n第二行')
    await press('取消')

    expect(document.activeElement).toBe(host.find('input').element)
    await host.find('input').setValue('长夜灯火')
    await press('确定')

    expect(host.findAll('button').map((button) => button.text())).toEqual(['我知道了'])
    expect(pressBack()).toBe(true)
    expect(await Promise.all(answers)).toEqual([
      { confirm: false, cancel: true },
      { confirm: true, cancel: false, text: '长夜灯火' },
      { confirm: false, cancel: true },
    ])
    await after(0)
    expect(dialog().exists()).toBe(false)
    expect(pressBack()).toBe(false)
  })

  test('a modal of a page is not shown if the user has left that page by confirming the modal before it', async () => {
    let isOpen = true
    const leaving = showModal({ title: '关闭' }).then(() => (isOpen = false))
    const price = showModal({ title: '价格', isWanted: () => isOpen })
    const next = showModal({ title: '提示', isWanted: () => true })
    await after(0)
    await press('确定')
    await leaving
    await after(0)
    expect(await price).toEqual({ confirm: false, cancel: true })
    expect(dialog().text()).toContain('提示')
    await press('确定')
    expect(await next).toEqual({ confirm: true, cancel: false })
  })

  test('a modal is not shown if the user has already left its page', async () => {
    expect(await showModal({ title: '价格', isWanted: () => false })).toEqual({
      confirm: false,
      cancel: true,
    })
    expect(dialog().exists()).toBe(false)
  })

  test('when a modal closes, the focus returns to the field that had it', async () => {
    const field = document.body.appendChild(document.createElement('textarea'))
    field.focus()
    void showModal({ title: '提示' })
    await after(0)
    expect(document.activeElement).toBe(dialog().element)
    await press('确定')
    await after(0)
    expect(document.activeElement).toBe(field)
    field.remove()
  })
})

test('an action sheet resolves with the index of the tapped item', async () => {
  const picked = showActionSheet({ items: ['从相册选择', '拍照'] })
  await after(0)
  await press('拍照')
  expect(await picked).toBe(1)
})

test.each([
  ['an action sheet', () => showActionSheet({ items: ['拍照'] }), null],
  [
    'a modal with `closesOnOutsideTap`',
    () => showModal({ closesOnOutsideTap: true }),
    { confirm: false, cancel: true },
  ],
])('a tap outside %s cancels it', async (_, open, answer) => {
  const cancelled = open()
  await after(0)
  await host.find('.host__beside').trigger('click')
  expect(await cancelled).toEqual(answer)
})

test('a second `showLoading` changes the title of the loading indicator, and Back does not close it', async () => {
  showLoading('保存中')
  showLoading('提交中')
  await after(0)
  expect(host.text()).toBe('提交中')
  expect(pressBack()).toBe(false)
  hideLoading()
  await after(0)
  expect(host.text()).toBe('')
})

test('a toast stays visible while the next request loads', async () => {
  showToast({ title: '保存成功', icon: 'success' })
  showLoading('生成中')
  await after(0)
  expect(host.text()).toBe('保存成功')
  await after(1500)
  expect(host.text()).toBe('生成中')
  hideLoading()
})

test('while the loading indicator is shown, Enter does not submit the forms of the page, but confirms a dialog', async () => {
  const page = document.body.appendChild(document.createElement('form'))
  const isSent = () => page.dispatchEvent(new Event('submit', { cancelable: true }))
  expect(isSent()).toBe(true)
  showLoading()
  expect(isSent()).toBe(false)
  const answer = showModal({ content: '本次费用 20 字包' })
  await after(0)
  await press('确定')
  expect(await answer).toMatchObject({ confirm: true })
  hideLoading()
  expect(isSent()).toBe(true)
  page.remove()
})

describe('toasts', () => {
  const global = () => host.find('#__qlmr_global_toast__')

  test.each<[string, string | ToastOptions | undefined, 'global' | 'icon' | 'nothing', number]>([
    [
      'a short text is shown near the top of the screen for 2.2 seconds',
      '创作思路包含敏感词汇，请重新输入',
      'global',
      2200,
    ],
    [
      'a title without an icon is shown near the top of the screen for 2.2 seconds',
      { title: '好' },
      'global',
      2200,
    ],
    [
      'a title with the icon "none" is shown near the top of the screen, for as long as the caller asks',
      { title: '好', icon: 'none', duration: 3000 },
      'global',
      3000,
    ],
    [
      'a title with a duration of 0 is shown near the top of the screen for the usual 2.2 seconds',
      { title: '好', duration: 0 },
      'global',
      2200,
    ],
    [
      'a text of 50 characters is shown near the top of the screen for 6 seconds, so that it can be read',
      '长'.repeat(50),
      'global',
      6000,
    ],
    [
      'a title of 50 characters is shown near the top of the screen for 3 seconds in place of 6 if the caller asks for 3 seconds',
      { title: '长'.repeat(50), duration: 3000 },
      'global',
      3000,
    ],
    [
      'a text of 1000 characters is shown near the top of the screen for 12 seconds, the longest time',
      '长'.repeat(1000),
      'global',
      12_000,
    ],
    [
      'a short title with an icon is shown in the middle of the screen for 1.5 seconds',
      { title: '保存成功', icon: 'success' },
      'icon',
      1500,
    ],
    [
      'a title of seven characters still fits below its icon in the middle of the screen',
      { title: '一二三四五六七', icon: 'error' },
      'icon',
      1500,
    ],
    [
      'a title of eight characters is too long to fit below the icon "success", so it is shown near the top of the screen without the icon',
      { title: '一二三四五六七八', icon: 'success' },
      'global',
      2200,
    ],
    [
      'a long title with the loading icon is shown in the middle of the screen, for as long as the caller asks',
      { title: '正在处理，请不要离开', icon: 'loading', duration: 4000 },
      'icon',
      4000,
    ],
    ['a toast without a text is not shown', undefined, 'nothing', 0],
  ])('%s', async (_, toast, place, time) => {
    showToast(toast)
    await after(Math.max(time - 1, 0))
    expect(global().exists()).toBe(place === 'global')
    expect(host.find('.notice').exists()).toBe(place === 'icon')
    await after(1)
    expect(host.text()).toBe('')
  })

  test.each([
    [undefined, ''],
    [null, ''],
    [0, '0'],
    ['<b>粗</b>\n细', '<b>粗</b>\n细'],
  ])(
    'a toast shows a value as plain text, and nothing if the value is missing: after showGlobalToast(%j), the text on the screen is %j',
    async (text, shown) => {
      showGlobalToast(text)
      await after(0)
      expect(host.text()).toBe(shown)
    },
  )

  test('a new toast replaces the old one at once and is shown for its full time', async () => {
    showGlobalToast('旧', { duration: 600 })
    await after(500)
    expect(global().classes()).toContain('leaving')
    showGlobalToast('新')
    await after(0)
    expect([host.text(), global().classes()]).toEqual(['新', []])
    await after(2199)
    expect(host.text()).toBe('新')
    await after(1)
    expect(host.text()).toBe('')
  })

  test('`hideIconToast` hides a toast with an icon, but not a text near the top of the screen', async () => {
    showToast({ title: '处理中', icon: 'loading' })
    showGlobalToast('请稍候')
    hideIconToast()
    await after(0)
    expect(host.text()).toBe('请稍候')
  })
})
