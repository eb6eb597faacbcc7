// @vitest-environment node
import { expect, test } from 'vitest'
import { createService } from '../app.ts'

async function editor(username = '13800000000') {
  const service = createService()
  const send = async (path: string, body: unknown, headers = {}) => {
    const reply = await service.request(path, { method: 'POST', headers, body: JSON.stringify(body) })
    return reply.json()
  }
  const { data } = await send('/api/index.php?action=login', { username, password: 'quillmere' })
  const headers = { Authorization: `Bearer ${data.token}` }
  return {
    get: async (path: string) => (await (await service.request(`/__service/get?path=${path}`)).json()).value,
    act: (action: string, body = {}) => send(`/api/comic_editor.php?action=${action}`, body, headers),
  }
}

test('one consent pays for one split, whose pages are there after a few looks', async () => {
  const { act, get } = await editor()
  const { data: project } = await act('get_or_create_project', { chapter_id: 12, source: 'worldview' })
  const split = { project_id: project.id, clear_existing: true }
  const { data: asked } = await act('ai_split_shots', split)
  expect(asked).toMatchObject({
    need_billing_confirm: true,
    billing: { action: 'split', can_use_free: true },
  })
  const balance = await get('users.1.word_count')

  const { data: paid } = await act('confirm_comic_billing', { action: 'split', quantity: 1, use_free: false })
  expect(await get('users.1.word_count')).toBe(balance - asked.billing.total_cost)
  const other = await act('confirm_comic_billing', { action: 'shot', quantity: 1, use_free: true })
  expect(await act('ai_split_shots', { ...split, billing_token: other.data.token })).toMatchObject({
    code: 409,
  })
  expect(await act('ai_split_shots', { ...split, billing_token: paid.token })).toMatchObject({
    data: { status: 'pending' },
  })

  const looks = []
  for (let look = 0; look < 4; look++) looks.push((await act('check_split_status', split)).data)
  expect(looks.map(({ status }) => status)).toEqual(['running', 'running', 'running', 'completed'])
  expect(looks[3]).toMatchObject({ page_count: 3, shot_count: 9 })
  expect(await act('ai_split_shots', { ...split, billing_token: paid.token })).toMatchObject({ code: 409 })
})
