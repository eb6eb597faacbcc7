import { mount } from '@vue/test-utils'
import { expect, it, vi } from 'vitest'
import { ref } from 'vue'
import CoverTopImage from './cover-top-image.vue'
import EmptyState from './empty-state.vue'
import LoadingMore from './loading-more.vue'
import ReportInputModal from './report-input-modal.vue'

vi.mock('@/platform/page-hooks', () => ({
  closeOnBack: () => {},
  usePage: () => ({ isPageVisible: ref(true) }),
}))

it.each([
  ['does nothing while the list is loading', 'loading', {}],
  ['loads more rows if there are any', 'more', { load: [[]] }],
  ['tries again after an error', 'error', { retry: [[]] }],
  ['does nothing if all rows are loaded', 'nomore', {}],
  ['does nothing if the list is empty or has not been loaded yet', 'idle', {}],
])('a tap on the footer of a list %s', async (_, status, expectedEvents) => {
  const footer = mount(LoadingMore, { props: { status } })
  await (footer.find('button').exists() ? footer.find('button') : footer).trigger('click')
  const { load, retry } = footer.emitted()
  expect({ ...(load && { load }), ...(retry && { retry }) }).toEqual(expectedEvents)
})

it.each([
  ['fa-inbox', 40, 'calc(var(--u) * 80)', 'rgb(221, 221, 221)', ''],
  ['📚', '48px', '48px', '', '📚'],
])('an empty list shows the icon %s in the given size', (icon, iconSize, size, color, text) => {
  const emptyState = mount(EmptyState, { props: { icon, iconSize } })
  const element = emptyState.find<HTMLElement>('.empty__icon')
  expect(element.element.style.fontSize).toBe(size)
  expect(element.element.style.color).toBe(color)
  expect(emptyState.text()).toBe(text)
})

it('a cover image that fails to load emits "error" and is hidden until it gets another address', async () => {
  const cover = mount(CoverTopImage, { props: { src: '/a.png' } })
  await cover.find('img').trigger('error')
  expect(cover.emitted('error')).toHaveLength(1)
  expect(cover.find('img').exists()).toBe(false)
  await cover.setProps({ src: '/b.png' })
  expect(cover.find('img').attributes('src')).toBe('/b.png')
})

it('the dialog for reporting content always opens with the default reason, which the user may delete', async () => {
  const dialog = mount(ReportInputModal, { props: { visible: true } })
  await dialog.find('input').setValue('  ')
  await dialog.find('form').trigger('submit')
  expect(dialog.emitted('confirm')).toEqual([['']])
  await dialog.setProps({ visible: false })
  await dialog.setProps({ visible: true })
  expect(dialog.find('input').element.value).toBe('内容不当')
})
