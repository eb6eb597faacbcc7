import { mount } from '@vue/test-utils'
import { expect, it, vi } from 'vitest'
import { ref } from 'vue'
import type { Gift } from '../manuscript'
import GiftShelf from './gift-shelf.vue'

const phone = vi.hoisted(() => ({ platform: '' }))
vi.mock('@/platform/runtime', () => phone)
vi.mock('@/components/sheet-panel.vue', () => ({ default: { template: '<slot />', inheritAttrs: false } }))
vi.mock('../../../shared/coin-balance', () => ({
  useCoinBalance: () => ({ balanceText: ref(0), refreshChirpBalance: () => {} }),
}))
const gift = (name: string, price: number): Gift => [name, 1, price, price, '']
const gift_catalog = {
  gone: undefined,
  seal: gift('过稿章', 60),
  bookmark: gift('书签', 1),
  knot: gift('情节结', 10),
}
vi.mock('../reel', () => ({
  useReel: () => ({
    manuscript: ref({ id: 201, gift_catalog }),
    currentDrawer: ref('gifts'),
    message: ref(''),
  }),
}))

it.each([
  ['on iPhones, the gifts for a manuscript are sorted by price', 'ios', ['书签', '情节结', '过稿章']],
  [
    'on Android phones, the gifts for a manuscript are listed in the order in which the service sends them',
    'android',
    ['过稿章', '书签', '情节结'],
  ],
])('%s', (_, platform, names) => {
  phone.platform = platform
  const shelf = mount(GiftShelf, { global: { stubs: { CoverTopImage: true } } })
  expect(shelf.findAll('.shelf__gifts b').map((name) => name.text())).toEqual(names)
})
