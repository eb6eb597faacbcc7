// @vitest-environment node
import { expect, test } from 'vitest'
import { createService } from '../app.ts'

async function signedIn(username = '13800000000', service = createService()) {
  const send = async (path: string, body: unknown, headers = {}) => {
    const reply = await service.request(path, { method: 'POST', headers, body: JSON.stringify(body) })
    return reply.json()
  }
  const { data } = await send('/api/index.php?action=login', { username, password: 'quillmere' })
  const headers = { Authorization: `Bearer ${data.token}` }
  const act = (action: string, body = {}) => send(`/api/comic_editor.php?action=${action}`, body, headers)
  return {
    service,
    act,
    send: (path: string, body: unknown) => send(`/api/${path}`, body, headers),
    get: async (path: string) => (await service.request(`/api/${path}`, { headers })).json(),
    set: (path: string, value: unknown) => send('/__service/set', { path, value }),
    stored: async (path: string) =>
      (await (await service.request(`/__service/get?path=${path}`)).json()).value,
    async pay(action: string) {
      const { data } = await act('confirm_comic_billing', { action, quantity: 1, use_free: false })
      return { billing_token: data.token }
    },
  }
}

test('one payment splits one chapter into comic shots, and the shots are ready after a few status requests', async () => {
  const { act, stored, pay } = await signedIn()
  const { data: project } = await act('get_or_create_project', { chapter_id: 12, source: 'worldview' })
  const split = { project_id: project.id, clear_existing: true }
  const { data: asked } = await act('ai_split_shots', split)
  expect(asked).toMatchObject({
    need_billing_confirm: true,
    billing: { action: 'split', can_use_free: true },
  })

  const balance = await stored('users.1.word_count')
  const paid = await pay('split')
  expect(await stored('users.1.word_count')).toBe(balance - asked.billing.total_cost)
  expect(await act('ai_split_shots', { ...split, ...(await pay('shot')) })).toMatchObject({ code: 409 })
  expect(await act('ai_split_shots', { ...split, ...paid })).toMatchObject({ data: { status: 'pending' } })

  const replies = []
  for (let look = 0; look < 4; look++) replies.push((await act('check_split_status', split)).data)
  expect(replies.map(({ status }) => status)).toEqual(['running', 'running', 'running', 'completed'])
  expect(replies[3]).toMatchObject({ page_count: 3, shot_count: 9 })
  expect(await act('ai_split_shots', { ...split, ...paid })).toMatchObject({ code: 409 })
})

test('comic shots can only be drawn in order and with a scene, and a failed image is refunded', async () => {
  const { act, set, stored, pay } = await signedIn()
  const [first, second] = [4, 5].map((shot_id) => ({ project_id: 1, page_id: 2, shot_id }))
  expect((await act('generate_shot_image', second)).data).toMatchObject({ need_prev_shot: 1 })
  expect(await act('generate_shot_image', first)).toMatchObject({ msg: '请先为镜头选择场景' })

  await act('update_shot', { ...first, selected_scene_id: 1 })
  await act('update_shot', { ...second, selected_scene_id: 1 })
  await set('comicRenderFailures.5', '画面未通过审核')
  const balance = await stored('users.1.word_count')
  for (const shot of [first, second])
    expect((await act('generate_shot_image', { ...shot, ...(await pay('shot')) })).data.status).toBe('queued')
  const renders = { project_id: 1, render_ids: [1, 2] }
  await set('comicRenders.1.polls', 1)
  await set('comicRenders.2.polls', 1)
  const { results } = (await act('check_generate_status_batch', renders)).data
  expect(results).toMatchObject({
    1: { status: 'success' },
    2: { status: 'failed', error: '画面未通过审核' },
  })
  const { shots } = (await act('list_shots', first)).data
  expect(shots[0].shot_image_url).toBe(results[1].image_url)
  expect(await stored('users.1.word_count')).toBe(balance - 1000)
})

test('a comic can only be published when the images of all its pages are made, and cannot be changed afterwards', async () => {
  const { act } = await signedIn()
  const project = { project_id: 2 }
  expect(await act('publish_project', { ...project, mode: 'chapter' })).toMatchObject({
    msg: '还有 3 个页面未合成',
  })
  for (const page_id of [4, 5, 6]) await act('generate_page_image', { ...project, page_id })
  const { pages } = (await act('list_pages', project)).data
  expect(pages.map(({ merge_status }: { merge_status: number }) => merge_status)).toEqual([2, 2, 2])
  expect(await act('publish_project', { ...project, mode: 'chapter' })).toMatchObject({ code: 200 })
  expect(await act('delete_page', { ...project, page_id: 4 })).toMatchObject({ code: 403 })
})

test('readers cannot find a published comic and its story until the review is over', async () => {
  const author = await signedIn()
  const reader = await signedIn('13900000000', author.service)
  const story = { privacy_status: 0, has_published_comic: 0 }
  for (const [field, value] of Object.entries(story)) await author.set(`worldStories.2.${field}`, value)
  const title = await author.stored('worldStories.2.title')
  const find = async () => {
    const inWorld = await reader.get(`worldview.php?action=get_world_stories&worldview_id=1&keyword=${title}`)
    const inSearch = await reader.get(`discover.php?action=get_co_create_feed&type=comic&keyword=${title}`)
    return [inWorld, inSearch].map(({ data }) => data.list.map(({ id }: { id: number }) => id))
  }
  for (const page_id of [4, 5, 6]) await author.act('generate_page_image', { project_id: 2, page_id })
  await author.act('list_pages', { project_id: 2 })
  await author.act('publish_project', { project_id: 2, mode: 'chapter' })
  expect(await find()).toEqual([[], []])

  await author.set('comicProjects.2.review_ends', '2020-01-01 00:00:00')
  expect(await find()).toEqual([[2], [2]])
  const chapters = await reader.send('worldview.php?action=get_story_chapters', { story_id: 2 })
  expect(chapters.data.list[1]).toMatchObject({ id: 2, has_published_comic: true })
  const comic = await reader.get('comic.php?action=get_chapter_comic&chapter_id=2')
  expect(comic.data.panels).toHaveLength(3)
})

test('unlocking a comic chapter needs enough credits and charges the reader only once', async () => {
  const { get, send, set, stored } = await signedIn('13900000000')
  const read = () => get('comic.php?action=get_chapter_comic&chapter_id=3')
  const unlock = () => send('comic.php?action=unlock_chapter', { chapter_id: 3 })
  expect(await read()).toMatchObject({ code: 402, need_unlock: true, price: 1000 })
  await set('users.2.word_count', 999)
  expect(await unlock()).toMatchObject({ msg: '字包余额不足，请先充值' })
  await set('users.2.word_count', 1500)
  await unlock()
  await unlock()
  expect(await stored('users.2.word_count')).toBe(500)
  expect((await read()).data.panels).toHaveLength(20)
})
