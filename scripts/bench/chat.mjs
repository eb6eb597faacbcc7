import { longestFrame, openPhone, slowDown, steer } from './measure.mjs'

const length = 2000
const sentence = '「灯在哪里，我就在哪里。」 *他把篙横在膝上，听了一会儿水声，又把灯挑亮了些*'
const message = (id, role, content) => ({
  id,
  role,
  type: 'text',
  content,
  created_at: 1_700_000_000 + id * 40,
})
const messages = Array.from({ length: 300 }, (_, at) =>
  message(at + 1, at % 2 ? 'character' : 'user', at % 2 ? sentence : `第${at + 1}句。今天的水涨到哪里了？`),
)
const answer = (action, data) => ({ file: 'chat.php', action, body: { code: 200, data } })
const rounds = [1, 2, 3]

/**
 * Returns the longest frame, in milliseconds, while a reply of 2,000 letters appears letter by letter below 300
 * messages.
 */
export async function measureLongReply(bench) {
  await steer(bench.app, 'reset')
  const session = { id: 1, moment_type: 'none', no_deduct_tip: 1 }
  const portrait_url = '/uploads/drawn/600x800/portrait/渡.svg'
  const opening = { session, character: { id: 1, name: '沈渡', portrait_url }, messages }
  await steer(bench.app, 'next', answer('get_or_create_session', opening))
  const page = await openPhone(bench)
  await page.goto(`${bench.app.origin}/#/pages/chat/chat?id=1`)
  await page.getByPlaceholder('和他说点什么').waitFor()
  await slowDown(page)

  // The shortest result counts, because other work on this machine can only make frames longer.
  const first = []
  const last = []
  for (const round of rounds) {
    const reply = message(900 + round, 'character', sentence.repeat(length).slice(0, length))
    await steer(bench.app, 'next', answer('send_message', { character_message: reply }))
    await page.locator('textarea').fill('讲个长一点的故事。')
    first.push(
      await longestFrame(page, async () => {
        await page.locator('[aria-label=发送]').tap()
        await page.waitForTimeout(3000)
      }),
    )
  }
  await page.waitForFunction(
    (nearEnd) => [...document.querySelectorAll('article')].at(-1).innerText.length > nearEnd,
    length * 0.75,
    { polling: 1000, timeout: 300_000 },
  )
  while (last.length < rounds.length) last.push(await longestFrame(page, () => page.waitForTimeout(3000)))
  await page.context().close()
  return Math.max(Math.min(...first), Math.min(...last))
}
