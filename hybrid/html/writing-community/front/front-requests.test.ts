import { expect, it } from 'vitest'
import { appBridge } from '@/platform/app-bridge'
import { writingOcCursors } from '@/view-modules/feed/supplements'
import { writingHomeRequest } from './front-requests'

it('if the service has no more worlds, the next page of the feed does not start again with the first world', async () => {
  const sources = { world: { ready: true, next_cursor: null }, story: { ready: true } }
  const request = async () => ({ status: 200, headers: {}, data: { code: 200, data: sources } })
  Object.assign(appBridge, { request })
  expect(writingOcCursors(await writingHomeRequest(1, ''))).toEqual({ world: 'end' })
})
