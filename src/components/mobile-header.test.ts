import { mount } from '@vue/test-utils'
import { beforeEach, expect, it } from 'vitest'
import PageStack from '@/platform/PageStack.vue'
import { definePages, navigateTo, loadPageComponent, reLaunch, topPage } from '@/platform/pages'
import { pageTable } from '@/shell/page-table'
import MobileHeader from './mobile-header.vue'

let props: Record<string, unknown> = {}
const page = {
  components: { MobileHeader },
  setup: () => ({ props }),
  template: '<MobileHeader v-bind="props" />',
}
const paths = pageTable.map(({ path }) => path)
definePages(pageTable, Object.fromEntries(paths.map((path) => [path, async () => ({ default: page })])))

beforeEach(() => Promise.all(paths.map(loadPageComponent)))

async function open(path: string, headerProps: Record<string, unknown> = {}) {
  props = headerProps
  await reLaunch(path)
  return mount(PageStack)
}

it.each([
  ['pages/novels/novels', '', '创作中心'],
  ['pages/edit-profile/edit-profile', '', '个人中心'],
  ['pages/novel-create/novel-create', '', '创建新小说'],
  ['pages/novel-list/novel-list', '', 'Quillmere'],
  ['pages/novel-list/novel-list', '作品列表', '作品列表'],
])('on the page %s with the `title` "%s" the header shows %s', async (path, title, shown) => {
  expect((await open(path, { title })).find('h1').text()).toBe(shown)
})

it('a header without a title (`hideTitle`) has no search button either, but keeps its back button', async () => {
  const view = await open('pages/login/login', { hideTitle: true, showBack: true, showSearchBtn: true })
  expect(view.find('h1').exists()).toBe(false)
  expect(view.findAll('button').map((button) => button.attributes('aria-label'))).toEqual(['返回'])
})

it('the back button opens the previous page, or the home page if there is none', async () => {
  const view = await open('pages/novel-list/novel-list', { showBack: true })
  await navigateTo('pages/search/search')
  await view.findAll('header button').at(-1)!.trigger('click')
  expect(topPage()!.entry.path).toBe('pages/novel-list/novel-list')
  await view.find('header button').trigger('click')
  expect(topPage()!.entry.path).toBe('pages/index/index')
})
