// @vitest-environment node
import { expect, test } from 'vitest'
import { createService } from './app.ts'

/**
 * Gives each test its own service and token, so that changes made by one test do not reach
 * another. The default phone belongs to demo user 1.
 */
async function start(phone = '13800000000') {
  const service = createService()
  // A string body is sent unchanged, so a test can send exactly the text it got a quote for. Other
  // bodies are turned into JSON.
  const post = (path: string, body: unknown, headers: Record<string, string> = {}) =>
    service.request(path, {
      method: 'POST',
      headers: { 'Content-Type': 'application/json', ...headers },
      body: typeof body === 'string' ? body : JSON.stringify(body),
    })
  const login = await post('/api/index.php?action=login', { username: phone, password: 'quillmere' })
  const { token } = (await login.json()).data
  const headers = { Authorization: `Bearer ${token}` }
  return {
    headers,
    // Control requests go out without the token, unlike the requests under /api.
    steer: (path: string, body: unknown) => post(`/__service/${path}`, body),
    stored: async (path: string) =>
      (await (await service.request(`/__service/get?path=${path}`)).json()).value,
    get: (path: string) => service.request(`/api/${path}`, { headers }),
    post: (path: string, body: unknown) => post(`/api/${path}`, body, headers),
    service,
  }
}

/**
 * Keeps the pieces as they arrive instead of joining them, so that a test can see where the stream
 * was split. If the connection breaks, the loop throws and the pieces so far are lost.
 */
async function piecesOf(reply: Response) {
  const pieces: Uint8Array[] = []
  for await (const piece of reply.body!) pieces.push(piece)
  return pieces
}

/**
 * Waits for the whole stream, then parses the lines that start with "data: ", cutting off those
 * six characters. The blank lines between events are skipped.
 */
const eventsOf = async (reply: Response) =>
  (await reply.text())
    .split('\n')
    .filter((line) => line.startsWith('data: '))
    .map((line) => JSON.parse(line.slice(6)))

test('a price that the user has agreed to is valid for one request only, and not for a request with other data', async () => {
  const { post, steer, stored } = await start()
  // Without a pause in the stream, the test does not have to wait for the text to trickle in.
  await steer('set', { path: 'stream.pause', value: 0 })
  // The text is built once and serves both the quote and the request, because a proof holds only
  // for the data that was quoted.
  const body = JSON.stringify({ chapter_id: 1, public_library_ids: [1] })
  const path = 'chapter.php?action=generate_content_stream'
  const ask = { file: 'chapter.php', action: 'generate_content_stream', stream: false, body }
  const quote = (await (await post('writing_legacy_quote.php', ask)).json()).data
  expect(quote).toMatchObject({ words: 550, balance: 186_500, variable: false })

  const proven = `${path}&writing_client=v2&writing_proof=${quote.proof}`
  const other = JSON.stringify({ chapter_id: 2 })
  // The first request carries no proof, the second a proof made for other data. Both must fail
  // before anything is charged, which the unchanged balance below confirms.
  for (const refused of [await post(path, body), await post(proven, other)])
    expect(await eventsOf(refused)).toEqual([{ error: '报价已失效，请重新确认', code: 409 }])
  expect(await stored('users.1.word_count')).toBe(186_500)

  const events = await eventsOf(await post(proven, body))
  // The last event has no content of its own to add. It repeats the full text, which must equal
  // the joined pieces.
  const text = events.flatMap((event) => (event.done ? [] : event.content)).join('')
  expect(events.at(-1)).toMatchObject({ done: true, formatted_content: text })
  // The accepted request costs the quoted 550: 186,500 - 550 = 185,950.
  expect(await stored('users.1.word_count')).toBe(185_950)
  // The same request with the same proof fails the second time, because the first use has spent
  // the proof.
  expect(await eventsOf(await post(proven, body))).toMatchObject([{ code: 409 }])
})

test("an author's request to read or change a novel, chapter or volume of another author is refused", async () => {
  const { get, post, service } = await start('13900000000')
  const works = (await (await get('novel.php?action=list')).json()).data
  // User 2 owns four novels, and novel 1 is not among them. The requests below all aim at rows of
  // another author.
  expect(works).toHaveLength(4)
  for (const reply of [
    await get('novel.php?action=detail&id=1'),
    await get('chapter.php?action=detail&id=1'),
    await get('volumes.php?action=chapters&volume_id=1'),
    await post('novel.php?action=update', { id: 1, title: '改名' }),
    await post('volumes.php?action=add_chapter', { chapter_id: 1, volume_id: 1 }),
    await post('chapter_history_api.php?action=restore_generation_version', { history_id: 1 }),
  ])
    expect(await reply.json()).toMatchObject({ code: 404 })
  // Calls the service directly to leave out the token. A missing login shows in the HTTP status,
  // whereas the refusals above are read from the code in the JSON.
  expect((await service.request('/api/novel.php?action=list')).status).toBe(401)
})

test('the local service for tests cuts some Chinese characters of a streamed text in two, because this also happens in real networks', async () => {
  const { post } = await start()
  const pieces = await piecesOf(await post('novel.php?action=generate_title_stream', { idea: '渡口' }))
  // Each piece is decoded by itself, so a character cut in two shows up as U+FFFD on both sides of
  // the cut. One cut spoils at most two pieces, so more than two broken pieces prove at least two
  // cuts.
  const broken = pieces.filter((piece) => new TextDecoder().decode(piece).includes('\uFFFD'))
  expect(broken.length).toBeGreaterThan(2)
})

test('a chapter that AI writes is finished and stored even if the connection breaks', async () => {
  const { post, steer, get } = await start()
  await steer('set', { path: 'stream.pause', value: 0 })
  // Plans the break for the next matching request only, so the quote and the history request below
  // still get through.
  await steer('next', { file: 'chapter.php', action: 'generate_content_stream', cut: 3 })
  const body = JSON.stringify({ chapter_id: 2 })
  const ask = { file: 'chapter.php', action: 'generate_content_stream', stream: false, body }
  const { proof } = (await (await post('writing_legacy_quote.php', ask)).json()).data
  const reply = await post(`chapter.php?action=generate_content_stream&writing_proof=${proof}`, body)
  await expect(piecesOf(reply)).rejects.toThrow('connection cut')
  const history = await get('chapter_history_api.php?action=get_generation_history_list&chapter_id=2')
  // The reader saw an error, yet the history must hold the first generation as completed: the
  // writing does not depend on the connection.
  expect((await history.json()).data.list).toMatchObject([{ generation_no: 1, status: 'completed' }])
})

test('tests can make the local service hold back its replies until the test asks for them or resets the service', async () => {
  const { get, steer } = await start()
  // Two replies are to be held, but only one request is made before the release. The second hold
  // matters further down.
  await steer('next', { file: 'novel.php', held: true, times: 2 })
  let hasCome = false
  // Started without await, because this request cannot finish until the release below.
  const early = (async () => {
    await get('novel.php?action=list')
    hasCome = true
  })()
  // A request to another file passes while the first is held. Waiting for it also gives the held
  // reply time to arrive wrongly, so the check of hasCome means something.
  await get('chapter.php?action=detail&id=1')
  expect(hasCome).toBe(false)
  await steer('release', {})
  await early
  // This would hang if the release left the second of the two planned holds in force.
  await get('novel.php?action=list')
  await steer('next', { file: 'novel.php', held: true })
  const late = get('novel.php?action=list')
  // A reset must also let go of held replies, or the last await would never end.
  await steer('reset', {})
  await late
})

test('a new novel never gets the id of a deleted novel', async () => {
  const { steer, stored } = await start()
  // Novel 29 is the last one of the demo data, so the next free id is 30.
  expect(await stored('novels.29.user_id')).toBe(2)
  for (const id of [30, 31]) {
    // Filling with a count of 0 removes the user's novels, and a count of 1 then adds one. The
    // second round expects 31, although 30 has just become free.
    await steer('fill', { kind: 'works', user: 2, count: 0 })
    await steer('fill', { kind: 'works', user: 2, count: 1 })
    expect(await stored(`novels.${id}.id`)).toBe(id)
  }
})

test('tests can set the next replies of the local service, read past requests, and change and reset its data', async () => {
  const { get, steer, stored, service } = await start()
  await steer('next', { file: 'novel.php', action: 'list', status: 500, body: '<h1>维护中</h1>', times: 2 })
  // A request with another action gets its normal reply and does not use up either of the two
  // planned ones.
  expect((await get('novel.php?action=detail&id=1')).status).toBe(200)
  for (const status of [500, 500, 200]) expect((await get('novel.php?action=list')).status).toBe(status)
  await steer('next', { file: 'novel.php', drop: true })
  await expect(get('novel.php?action=list')).rejects.toThrow('fetch failed')

  const seen = await (await service.request('/__service/requests?file=novel.php&action=list')).json()
  // The log holds the replies 500, 500 and 200 and the dropped request. The detail request is left
  // out by the action filter.
  expect(seen).toHaveLength(4)

  await steer('fill', { kind: 'works', count: 2 })
  await steer('fill', { kind: 'chapters', count: 40, words: 9999 })
  const works = (await (await get('novel.php?action=list')).json()).data
  // Matching an array also checks its length, so the fill has replaced the novels of the demo data
  // instead of adding to them.
  expect(works).toMatchObject([{ chapter_count: 40, total_words: 9999 }, {}])
  await steer('set', { path: 'characters.8.name', value: '别人' })
  await steer('reset', {})
  expect((await (await get('novel.php?action=list')).json()).data).toHaveLength(25)
  expect(await stored('characters.8.name')).toBe('阿满')
})

test('the newest likes, favorites and comments of a user come first in the lists of them, whatever they belong to', async () => {
  const { get, post } = await start()
  const newestIn = async (list: string) => {
    const { data } = await (await get(`creator.php?action=${list}`)).json()
    return data.list.slice(0, 2).map((row: any) => `${row.source_type} ${row.source_id}`)
  }
  // User 1 has created world 1, and user 2 world 46.
  for (const worldview_id of [46, 1]) {
    // World 46 is marked first and world 1 last, so neither the order of ids nor that of owners
    // can produce the expected list.
    await post('worldview.php?action=toggle_worldview_favorite', { worldview_id })
    // The pause keeps the two actions out of the same millisecond, where their times could not
    // tell which is newer.
    await new Promise((resolve) => setTimeout(resolve, 2))
  }
  expect(await newestIn('get_my_favorites')).toEqual(['worldview 1', 'worldview 46'])

  await post('moments.php?action=like_moment', { moment_id: 1 })
  await new Promise((resolve) => setTimeout(resolve, 2))
  await post('articles.php?action=like', { article_id: 1 })
  expect(await newestIn('get_my_likes')).toEqual(['article 1', 'moment 1'])

  await post('worldview.php?action=add_worldview_comment', { worldview_id: 1, content: '潮水退了。' })
  expect((await newestIn('get_my_comments'))[0]).toBe('worldview 1')
})

test('the list of chats shows the newest text of the last message after the character has rephrased it', async () => {
  const { get, post } = await start()
  const { session } = (
    await (await post('chat.php?action=get_or_create_session', { character_id: 1 })).json()
  ).data
  const session_id = session.id
  // The reply already contains the character's answer, and its id is what the rephrase request
  // needs.
  const sent = await post('chat.php?action=send_message', { session_id, content: '今晚的灯呢？' })
  const message_id = (await sent.json()).data.character_message.id
  const rephrased = await post('chat.php?action=rephrase_message', { session_id, message_id, idea: '短一点' })
  const chats = (await (await get('creation_center.php?action=get_chats')).json()).data.list
  expect(chats.find((chat: any) => chat.session_id === session_id).last_message).toBe(
    (await rephrased.json()).data.message.content,
  )
})
