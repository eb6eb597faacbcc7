import { flushPromises, mount } from '@vue/test-utils'
import { expect, it, vi } from 'vitest'
import { session } from '../../../session'
import HelpTerms from './help-terms.vue'

vi.mock('../../../request', () => ({
  apiRequest: async () => undefined,
  writingV2Request: async () => ({ help_fee_bps: undefined }),
}))

it('if the service sends neither the balance of the user nor the fee, the bounty form says so', async () => {
  session.token = 'a'
  const terms = mount(HelpTerms, { props: { coins: 15, deadline: '', readonly: false } })
  await flushPromises()
  expect(terms.text()).toContain('可用啾币 暂不可用')
  expect(terms.text()).toContain('发布时会核对抽成比例和预计到账金额。')
})
