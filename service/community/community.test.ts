// @vitest-environment node
import { expect, test } from 'vitest'
import { createService } from '../app.ts'

/**
 * Each test calls this for a service of its own. The expected balances rely on that: two tests
 * spend from the same account, and one expects 850 available coins while the other expects 845.
 */
async function start() {
  const service = createService()
  const json = { 'Content-Type': 'application/json' }
  // Overwrites a value in the service by its path, such as `posts.7.help.response_deadline`. This
  // lets a test make a deadline pass without waiting.
  const steer = (path: string, value: unknown) =>
    service.request('/__service/set', {
      method: 'POST',
      headers: json,
      body: JSON.stringify({ path, value }),
    })

  // Logs in and returns functions that send requests as this user. The token stays inside the
  // closure, so an asker and a helper can act on one service in turn.
  async function as(phone: string) {
    const login = await service.request('/api/index.php?action=login', {
      method: 'POST',
      headers: json,
      body: JSON.stringify({ username: phone, password: 'quillmere' }),
    })
    const headers = { Authorization: `Bearer ${(await login.json()).data.token}` }
    // `init` is spread last, so headers in it replace the default ones as a whole. A caller that
    // passes headers has to include `Authorization` again, as `post` does.
    const sendRequest = async (path: string, init?: RequestInit) =>
      (await service.request(`/api/${path}`, { headers, ...init })).json()
    return {
      get: (query: string) => sendRequest(`writing_community.php?action=${query}`),
      // A form goes out without an explicit content type, because the request then adds its own
      // with the boundary between the parts. With the JSON type, the form could not be read.
      post: (action: string, body: object) =>
        sendRequest(`writing_community.php?action=${action}`, {
          method: 'POST',
          headers: body instanceof FormData ? headers : { ...headers, ...json },
          body: body instanceof FormData ? body : JSON.stringify(body),
        }),
      balance: async () => (await sendRequest('chirp_wallet.php?action=balance')).data,
    }
  }
  return { as, steer, service }
}

const picture = () => {
  const bytes = new Uint8Array(32)
  // `setUint32` writes the highest byte first, so the file begins with 89 50 4E 47, as a PNG does.
  // The other 28 bytes stay zero.
  new DataView(bytes.buffer).setUint32(0, 0x89504e47)
  return new File([bytes], 'a.png', { type: 'image/png' })
}

test('a second vote of the same reader on a manuscript does not count', async () => {
  const { as } = await start()
  const { get, post } = await as('13800000000')
  const vote = (side: number) => post('react', { post_id: 201, reaction: 'vote', side, enabled: true })
  expect((await vote(-1)).data).toEqual({ vote_recorded: true })
  // The second vote is for the other side, which shows that a vote cannot be changed either:
  // `mine` stays 1 for side -1 below.
  expect((await vote(1)).data).toEqual({ vote_recorded: false })
  const { reactions } = (await get('detail&id=201')).data
  expect(reactions).toContainEqual({ reaction: 'vote', side: 1, total: 3, mine: 0 })
  expect(reactions).toContainEqual({ reaction: 'vote', side: -1, total: 1, mine: 1 })
})

test('if the request to give a gift arrives twice, the user is charged once', async () => {
  const { as } = await start()
  const { get, post, balance } = await as('13800000000')
  const request_key = crypto.randomUUID()
  const gift = { post_id: 201, gift_key: 'red_pen', price: 10, points: 12, request_key }
  // A wrong price is refused before the key is recorded, so the same `request_key` can still be
  // used for the correct gift.
  expect((await post('gift', { ...gift, price: 9 })).code).toBe(409)
  // The second round finds the key recorded for the same user, post and gift, and succeeds without
  // a charge.
  for (let time = 0; time < 2; time++) expect((await post('gift', gift)).code).toBe(200)
  expect((await post('gift', { ...gift, gift_key: 'eraser' })).code).toBe(409)
  // The account starts with 860 coins: one gift of 10 leaves 850, two would leave 840.
  expect((await balance()).available).toBe('850')
  expect((await get('detail&id=201')).data.gift_points).toContainEqual({ side: -1, points: 16 })
})

test('the bounty of a help request is frozen, and paid to the author of the best answer when the time for objections is over', async () => {
  const { as, steer } = await start()
  const asker = await as('13800000000')
  const helper = await as('13900000000')
  const draft = {
    kind: 'help',
    title: '雨夜',
    body: '船怎么靠岸？',
    fee_bps: 1000,
    response_deadline: '2999-01-01T00:00',
  }
  // 9999 is within the range permitted for a bounty, so it is the balance check that refuses it.
  expect((await asker.post('create', { ...draft, coins: 9999 })).msg).toBe('啾币余额不足')
  const { id: post_id } = (await asker.post('create', { ...draft, coins: 15 })).data
  // The 15 coins only move from available to frozen. 120 coins were frozen before, and these must
  // remain at the end.
  expect(await asker.balance()).toEqual({ available: '845', frozen: '135' })

  expect((await asker.post('reply', { post_id, parent_id: 0, text: '我自己来回答吧' })).code).toBe(403)
  // The answer needs at least ten characters, otherwise `choose` would refuse it.
  await helper.post('reply', { post_id, parent_id: 0, text: '先让他听见岸上的狗叫，再写灯。' })
  // The passed deadline takes effect when the post is next loaded, here by the request for
  // `detail`.
  await steer(`posts.${post_id}.help.response_deadline`, '2020-01-01 00:00:00')
  const { help, replies } = (await asker.get(`detail&id=${post_id}`)).data
  // The fee of 1000 is 10 percent: 15 * 9000 / 10000 = 13.5.
  expect(help).toMatchObject({ state: 'selection', net: 13.5, can_select: true })
  expect((await asker.post('choose', { post_id, reply_id: replies[0].id })).code).toBe(200)

  await steer(`posts.${post_id}.help.challenge_deadline`, '2020-01-01 00:00:00')
  expect((await asker.get(`detail&id=${post_id}`)).data.help.state).toBe('paid')
  // Loads the post again to show that the bounty is paid only once. A second payment would lower
  // the frozen coins to 105.
  await asker.get(`detail&id=${post_id}`)
  expect(await asker.balance()).toEqual({ available: '845', frozen: '120' })
  expect((await helper.balance()).available).toBe('13.5')
})

test('a new manuscript comes first in the list of its author, and a user who is banned from commenting cannot comment on it', async () => {
  const { as, service } = await start()
  const form = new FormData()
  form.set('draft', JSON.stringify({ kind: 'manuscript', title: '灯', body: '灯亮了。' }))
  // Three is the smallest number of pictures that gives the template `gallery`.
  for (let count = 0; count < 3; count++) form.append('images[]', picture())
  const { get, post } = await as('13800000000')
  const { id } = (await post('create', form)).data
  const [first] = (await get('list&kind=manuscript&mine=posts')).data.items
  expect(first).toMatchObject({ id, layout: { template: 'gallery', image_count: 3 } })
  const image = await service.request(first.layout.images[2])
  expect(image.headers.get('Content-Type')).toBe('image/png')

  const muted = await as('13700000003')
  expect((await muted.get('mute_status')).data.comment.reason).toBeTruthy()
  expect((await muted.post('reply', { post_id: id, parent_id: 0, text: '好' })).code).toBe(403)
  expect((await get(`detail&id=${id}`)).data.replies).toEqual([])
})

test('a list of posts that is loaded from its middle in both directions contains every post once', async () => {
  const { as } = await start()
  const { get } = await as('13800000000')
  const page = async (position: string) =>
    (await get(`list&kind=manuscript&mine=posts&${position}`)).data as {
      items: { id: number }[]
      next_cursor: string
      previous_cursor: string
    }
  const idsOf = ({ items }: { items: { id: number }[] }) => items.map(({ id }) => id)
  const all = await page('')
  const rest = await page(`before=${all.next_cursor}`)
  const ids = [...idsOf(all), ...idsOf(rest)]
  // An empty cursor marks the last page, so `ids` is the complete list with which the other
  // direction is compared.
  expect(rest.next_cursor).toBe('')
  // This page begins at the sixth post, and `previous_cursor` leads to the five before it. Both
  // pages are sorted newest first, so joining them has to give `ids` again.
  const anchored = await page(`anchor=${ids[5]}`)
  const newer = await page(`after=${anchored.previous_cursor}`)
  expect([...idsOf(newer), ...idsOf(anchored)]).toEqual(ids)
})
