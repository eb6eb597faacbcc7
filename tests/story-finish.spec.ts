import type { Page } from '@playwright/test'
import type { MeetingRow } from '../service/worlds/rows'
import { picture } from '../service/core/pictures'
import { emptyPlan, noQuest, type StoryPlan } from '../src/pages/world-detail/story-drawer/plan'
import { button, expect, timeoutAfterSuccess, signIn, test, type Service } from './scene'

const worldview = 'worldview.php'
const credits = (service: Service) => service.get('users.1.word_count')

const confirm = (page: Page) => button(page, '确定').tap()
async function agreeToPrice(page: Page) {
  await confirm(page)
  await button(page, '确认生成').tap()
}

const member = (id: number, name: string, role_type: string) => ({
  id,
  source: 'world_main',
  name,
  role_type,
})
const cast = [member(1, '沈渡', 'main'), member(2, '苏晴', 'supporting')]
const said = { speaker: '沈渡', character_id: 1, action: '', content: '灯灭了。', is_user: false }
const heldMeeting: MeetingRow = {
  id: 1,
  user_id: 1,
  worldview_id: 1,
  turn: 1,
  created_at: '2026-01-01 12:00:00',
  payload: { gender: 1, appearing_characters: cast, attending_characters: cast, user_opinion: '' },
  polls: 0,
  status: 2,
  error_msg: '',
  // `word_count_remaining` are the credits that were left after the meeting (the discussion of the characters). The
  // user has bought more since then, so this number is out of date.
  result: { discussion: [said], full_discussion: [said], actual_cost: 900, word_count_remaining: 300 },
}

/** The stored draft of a story for which only the last step of the wizard is left. */
const plan: StoryPlan = {
  ...emptyPlan(),
  quest: { ...noQuest(), task_id: '1', story_quest: { background: '北岸的灯灭了七盏。' } },
  titles: { suggestions: [{ title: '第八盏灯', speaker: '沈渡' }], previous: ['第八盏灯'], chosen: -1 },
  cover: { image: picture(480, 640, '第八盏灯'), kind: 'system', title: '第八盏灯' },
}

/**
 * Opens the wizard for a new story. It shows the meeting, a discussion between the characters that has already ended.
 */
async function openMeeting(page: Page) {
  await page.goto('/#/pages/world-detail/world-detail?id=1')
  await button(page, '添加故事').first().tap()
  await expect(button(page, '查看任务目标')).toBeEnabled()
}

/** Opens the step in which the user chooses one of the suggested titles. */
async function openTitles(page: Page, service: Service) {
  await signIn(page, service)
  await service.set('meetings.1', heldMeeting)
  await openMeeting(page)
  await button(page, '查看任务目标').tap()
  await agreeToPrice(page)
  await button(page, '确认并起名').tap()
  await agreeToPrice(page)
  await expect(page.getByText('给故事起名')).toBeVisible()
}

test('the characters discuss a new story, the user names and creates it, and it appears in its world', async ({
  page,
  service,
}) => {
  await signIn(page, service)
  await service.set('meetingPolls', 0)
  await page.goto('/#/pages/world-detail/world-detail?id=1')
  await button(page, '添加故事').first().tap()
  await button(page, '下一步').tap()
  const drawer = page.getByRole('dialog', { name: '创建故事' })
  for (const name of ['沈渡', '苏晴']) await drawer.getByRole('button', { name }).first().tap()
  await button(page, '下一步').tap()
  await agreeToPrice(page)
  await button(page, '跳过动画').tap()

  await button(page, '查看任务目标').tap()
  await agreeToPrice(page)
  await expect(page.getByText('关键节点')).toBeVisible()
  await button(page, '确认并起名').tap()
  await agreeToPrice(page)

  const title = page.getByRole('textbox', { name: '故事标题' })
  await title.fill('没有回音的渡口')
  await service.setNextReply({ file: worldview, action: 'check_title_pen', held: true })
  await button(page, '下一步').tap()
  await expect(page.getByText('正在保存标题')).toBeVisible()
  // Text that is typed during the check would not be checked, so the field must ignore it.
  await title.pressSequentially('血祭')
  await service.release()
  await page.getByRole('radio', { name: '系统封面' }).tap()
  await button(page, '开始生成').tap()

  await service.setNextReply({
    file: worldview,
    action: 'create_world_story',
    body: { code: 500, msg: '故事馆正在整理' },
  })
  const create = button(page, '完成创建')
  const now = Date.now()
  await page.clock.setFixedTime(now)
  await create.tap()
  await expect(page.getByText('故事馆正在整理')).toBeVisible()
  await button(page, '我知道了').tap()
  await create.tap()
  await expect(page.getByText(/操作过于频繁，请 [1-5] 秒后再试/)).toBeVisible()
  await page.clock.setFixedTime(now + 5000)
  await create.tap()
  await expect(page.getByRole('tab', { name: '章节' })).toBeVisible()
  await page.goBack()
  await expect(page.getByText('没有回音的渡口', { exact: true })).toBeVisible()
  expect(await service.requests(worldview, 'create_world_story')).toHaveLength(2)
})

test('titles and a cover that AI has made for a new story are still there after a restart', async ({
  page,
  service,
}) => {
  await openTitles(page, service)
  await button(page, /潮水记得/).tap()
  await button(page, '下一步').tap()
  await service.setNextReply({ file: worldview, action: 'generate_story_cover', held: true })
  await button(page, '开始生成').tap()
  await expect(page.getByText('正在生成封面…')).toBeVisible()
  // The user closes the wizard while the cover is being generated.
  await page.goBack()
  await expect(page.getByRole('dialog')).toBeHidden()
  await service.release()
  await expect.poll(() => credits(service)).toBe(186_500 - 1500 - 1000 - 10_000)
  const paid = await credits(service)
  await page.waitForFunction(() => localStorage.getItem('world_story:1:1')?.includes('landscape'))
  await page.reload()

  await openMeeting(page)
  await button(page, '查看任务目标').tap()
  await button(page, '确认并起名').tap()
  await expect(page.getByRole('textbox', { name: '故事标题' })).toHaveValue('潮水记得')
  await button(page, '下一步').tap()
  await expect(page.getByRole('img', { name: '封面' })).toBeVisible()
  await expect(button(page, '完成创建')).toBeEnabled()
  await button(page, '重新生成（10000 字包）').tap()
  await expect(page.getByText('重新生成封面将再次消耗 10000 字包')).toBeVisible()
  await button(page, '取消').tap()

  // A free cover replaces the paid one. Then the user chooses the paid one again.
  await button(page, '返回修改').tap()
  await page.getByRole('radio', { name: '系统封面' }).tap()
  await button(page, '开始生成').tap()
  await expect(button(page, '重新生成')).toBeVisible()
  await button(page, '返回修改').tap()
  await button(page, /使用已生成的封面/)
    .last()
    .tap()
  await expect(button(page, '重新生成（10000 字包）')).toBeVisible()
  expect(await credits(service)).toBe(paid)
})

test('if a new cover is refused, the previous one stays, and a story is not created twice after a lost reply', async ({
  page,
  service,
}) => {
  await signIn(page, service)
  await service.set('meetings.1', heldMeeting)
  await page.addInitScript((kept) => localStorage.setItem('world_story:1:1', kept), JSON.stringify(plan))
  await openMeeting(page)
  await button(page, '查看任务目标').tap()
  await button(page, '确认并起名').tap()
  const title = page.getByRole('textbox', { name: '故事标题' })
  await title.fill('血祭之夜')
  await button(page, '下一步').tap()
  await expect(page.getByText('标题或笔名不合规：')).toBeVisible()
  await button(page, '我知道了').tap()
  await title.fill('第九盏灯')
  await button(page, '下一步').tap()
  await service.setNextReply({
    file: worldview,
    action: 'generate_story_cover',
    body: { code: 402, msg: '字包余额不足' },
  })
  await button(page, '开始生成').tap()
  await expect(page.getByText('字包余额不足，是否前往充值？')).toBeVisible()
  await button(page, '取消').tap()
  await service.setNextReply({ file: worldview, action: 'generate_story_cover', ...timeoutAfterSuccess })
  await button(page, '开始生成').tap()
  await expect(page.getByText('没有收到答复，内容可能仍在生成')).toBeVisible()
  await button(page, '我知道了').tap()
  await button(page, '开始生成').tap()
  await button(page, '再等等').tap()
  await button(page, /使用已生成的封面（《第八盏灯》）/).tap()
  // After a lost reply, the app asks before it generates a paid cover again. A free cover needs no question.
  await button(page, '返回修改').tap()
  await page.getByRole('radio', { name: '系统封面' }).tap()
  await button(page, '开始生成').tap()

  await service.setNextReply({ file: worldview, action: 'create_world_story', lose: true })
  const list = [{ id: 9, title: '第九盏灯', privacy_status: 0 }]
  await service.setNextReply({ file: worldview, action: 'get_world_stories', body: { code: 200, list } })
  await button(page, '完成创建').tap()
  await expect(page.getByRole('tab', { name: '章节' })).toBeVisible()
  expect(await service.requests(worldview, 'create_world_story')).toHaveLength(1)
})

test('no cover with the phone number in the default username is generated for a new story', async ({
  page,
  service,
}) => {
  await service.set('users.1.username', '用户_13800000000')
  await signIn(page, service)
  await service.set('meetings.1', heldMeeting)
  await page.addInitScript(
    (kept) => localStorage.setItem('world_story:1:1', kept),
    JSON.stringify({ ...plan, form: { gender: 1, title: '第九盏灯' } }),
  )
  await openMeeting(page)
  await button(page, '立即修改用户名').tap()
  await expect(page.getByText('修改密码')).toBeVisible()
  // The user comes back without having changed the name.
  await page.goBack()
  for (const name of ['查看任务目标', '确认并起名', '下一步', '开始生成']) await button(page, name).tap()
  await expect(button(page, '立即修改用户名')).toBeVisible()
  expect(await service.requests(worldview, 'generate_story_cover')).toEqual([])
})

test('if the replies to the creation of a story were lost, the user finds the story when opening the wizard again, and does not pay for another discussion', async ({
  page,
  service,
}) => {
  await signIn(page, service)
  await service.set('meetings.1', heldMeeting)
  const form = { gender: 1, title: '第八盏灯' }
  await page.addInitScript(
    (kept) => localStorage.setItem('world_story:1:1', kept),
    JSON.stringify({ ...plan, form }),
  )
  await openMeeting(page)
  const stories = { file: worldview, action: 'get_world_stories' }
  const { length } = await service.requests(stories.file, stories.action)
  for (const name of ['查看任务目标', '确认并起名', '下一步']) await button(page, name).tap()
  await expect.poll(() => service.requests(stories.file, stories.action)).toHaveLength(length + 1)
  await service.setNextReply({ file: worldview, action: 'create_world_story', lose: true })
  await service.setNextReply({ ...stories, drop: true })
  await button(page, '完成创建').tap()
  await button(page, '我知道了').tap()
  await page.goBack()
  await expect(page.getByRole('dialog', { name: '创建故事' })).toBeHidden()

  await button(page, '添加故事').first().tap()
  await expect(page.getByRole('tab', { name: '章节' })).toBeVisible()
  expect(await service.requests(worldview, 'create_world_story')).toHaveLength(1)
})

test('a user without enough credits for the plan (任务目标) or the titles of a new story is offered more credits and loses nothing', async ({
  page,
  service,
}) => {
  await signIn(page, service)
  await service.set('meetings.1', heldMeeting)
  await openMeeting(page)
  const refusal = { status: 402, body: { code: 402, msg: '余额还差一点' } }
  // The balance fails to load, so the app cannot know that credits are missing. It sends the request, and the service
  // refuses it.
  await service.setNextReply({ file: worldview, action: 'prepare_story_creation', drop: true })
  await service.setNextReply({ file: worldview, action: 'generate_story_quest', ...refusal })
  await button(page, '查看任务目标').tap()
  await agreeToPrice(page)
  await expect(page.getByText('字包不足，请先充值字包。是否跳转到会员页面？')).toBeVisible()
  await button(page, '取消').tap()
  // AI has written the quest (what the new story is about), but the reply is lost.
  await service.setNextReply({ file: worldview, action: 'generate_story_quest', ...timeoutAfterSuccess })
  await button(page, '查看任务目标').tap()
  await agreeToPrice(page)

  await service.setNextReply({ file: worldview, action: 'generate_story_name', ...refusal })
  await button(page, '确认并起名').tap()
  await agreeToPrice(page)
  await expect(page.getByText('余额还差一点，是否前往充值？')).toBeVisible()
  await button(page, '取消').tap()
  await service.setNextReply({ file: worldview, action: 'generate_story_name', ...timeoutAfterSuccess })
  await button(page, '确认并起名').tap()
  await agreeToPrice(page)
  await button(page, '我知道了').tap()
  // The user can type a title instead of paying for suggestions again.
  await expect(page.getByRole('textbox', { name: '故事标题' })).toBeVisible()
  await button(page, '上一步').tap()
  await button(page, '上一步').tap()
  await button(page, '查看任务目标').tap()
  // The names are not beside the portraits, so screen readers read them from the portraits.
  await expect(page.getByRole('img', { name: '沈渡' })).toBeVisible()
  await button(page, '查看完整关系网').tap()
  await expect(page.getByRole('dialog', { name: '故事人物关系网' }).locator('canvas')).toBeVisible()
  expect(await service.requests(worldview, 'generate_story_quest')).toHaveLength(2)
})
