import { longestFrame, openPhone, slowDown, steer } from './measure.mjs'

const names = ['沈渡', '苏晴', '顾临舟', '老船工']
const remark = '信送到了，收信的人却说自己三年前就不住在这里。你们听听，这话该由谁先说出口？'
const lines = Array.from({ length: 300 }, (_, at) => ({
  speaker: names[at % names.length],
  character_id: (at % names.length) + 1,
  action: at % 3 ? '' : '看着窗外',
  content: `第${at + 1}句。${remark}`,
}))
const cast = names.map((name, at) => ({ id: at + 1, source: 'world_main', name, role_type: 'main' }))

/**
 * Returns the longest frame, in milliseconds, while the last lines of a discussion of 300 lines appear letter by
 * letter.
 */
export async function measureLongMeeting(bench) {
  await steer(bench.app, 'reset')
  const task = {
    task_id: 1,
    status: 2,
    payload: { gender: 1, appearing_characters: cast, attending_characters: cast },
    result: { discussion: lines.slice(-20), full_discussion: lines, actual_cost: 900 },
  }
  const latest = { file: 'worldview.php', action: 'get_latest_meeting_task' }
  await steer(bench.app, 'next', { ...latest, body: { code: 200, data: { task } } })
  const page = await openPhone(bench)
  await page.goto(`${bench.app.origin}/#/pages/world-detail/world-detail?id=1`)
  await page.getByRole('button', { name: '添加故事' }).first().click()
  await page.getByText('第281句。').waitFor()
  await slowDown(page)
  // The shortest result counts, because other work on this machine can only make frames longer.
  const frames = []
  for (let round = 0; round < 3; round++)
    frames.push(await longestFrame(page, () => page.waitForTimeout(3000)))
  if (!(await page.getByRole('button', { name: '跳过动画' }).isVisible()))
    throw new Error('The discussion was over before it was measured')
  await page.context().close()
  return Math.min(...frames)
}
