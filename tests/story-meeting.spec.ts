import type { Page } from '@playwright/test'
import {
  button,
  expect,
  errorAfterSuccess,
  expireLogin,
  timeoutAfterSuccess,
  signIn,
  test,
  type Service,
} from './scene'
import { setAppVisible } from './show-app'

const start = { file: 'worldview.php', action: 'start_character_meeting' }
const query = { file: 'worldview.php', action: 'query_meeting_task' }

async function openDrawer(page: Page, service: Service) {
  await signIn(page, service)
  await page.goto('/#/pages/world-detail/world-detail?id=1')
  await button(page, '添加故事').first().tap()
}

/**
 * The characters that the user can choose or remove. Only their buttons have the attribute `aria-pressed`. The row of
 * chosen characters below also consists of buttons, and is there before this list has loaded.
 */
const characterList = (page: Page) =>
  page.getByRole('dialog', { name: '创建故事' }).getByRole('listitem').locator('button[aria-pressed]')

/**
 * Chooses four characters for a new story, and continues until the app asks whether to pay for their discussion of
 * it.
 */
async function prepareMeeting(page: Page, service: Service) {
  await openDrawer(page, service)
  await button(page, '下一步').tap()
  const characters = characterList(page)
  for (let index = 0; index < 4; index++) await characters.nth(index).tap()
  await button(page, '下一步').tap()
  await button(page, '确定').tap()
}

/** Lets the characters discuss the new story, and shows the whole discussion at once. */
async function finishMeeting(page: Page, service: Service) {
  await service.set('meetingPolls', 0)
  await prepareMeeting(page, service)
  await button(page, '确认生成').tap()
  await button(page, '跳过动画').tap()
}

/** Lets four characters discuss a new story, and pays for the quest (任务目标) that AI writes from their discussion. */
async function generateQuest(page: Page, service: Service) {
  await finishMeeting(page, service)
  await button(page, '查看任务目标').tap()
  await button(page, '确定').tap()
  await button(page, '确认生成').tap()
}

const chatText = (page: Page, text: string) => page.getByRole('log').getByText(text)
const lastWords = '就写这个吧。开头下雨，结尾不许下雨。'

test('an AI meeting of characters goes on while its drawer is closed, and is paid only once if the reply to its start was lost', async ({
  page,
  service,
}) => {
  await service.set('meetingPolls', 1)
  await prepareMeeting(page, service)
  await service.setNextReply({ ...start, ...timeoutAfterSuccess })
  await button(page, '确认生成').tap()
  await expect(page.getByText('角色会议正在进行中…')).toBeVisible()
  await expect.poll(() => service.requests(query.file, query.action)).toHaveLength(1)
  await page.goBack()
  await expect(page.getByRole('dialog', { name: '创建故事' })).toBeHidden()

  await service.setNextReply({ ...query, drop: true })
  await button(page, '添加故事').first().tap()
  await expect(page.getByText('角色会议正在进行中…')).toBeVisible()
  await button(page, '跳过动画').tap()
  await expect(chatText(page, lastWords)).toHaveCount(1)
  await expect(chatText(page, '先说好，我不当那个最后才知道真相的人。')).toHaveCount(1)
  await expect(button(page, '跳过动画')).toBeHidden()
  expect(await service.requests(start.file, start.action)).toHaveLength(1)
})

test('if the service reports an error although it has started the AI discussion between the characters, the user still sees the discussion', async ({
  page,
  service,
}) => {
  await service.set('meetingPolls', 0)
  await prepareMeeting(page, service)
  await service.setNextReply({
    ...start,
    ...errorAfterSuccess,
    body: { code: 500, msg: '服务器繁忙', data: { task_id: 1 } },
  })
  await service.setNextReply({
    file: start.file,
    action: 'get_latest_meeting_task',
    body: { code: 200, data: {} },
  })
  await button(page, '确认生成').tap()
  await button(page, '跳过动画').tap()
  await expect(chatText(page, lastWords)).toHaveCount(1)
})

test('if the reply to starting a second AI meeting of characters was lost, the app finds this meeting later, and shows its messages and characters instead of those of the first', async ({
  page,
  service,
}) => {
  await finishMeeting(page, service)
  await button(page, '上一步').tap()
  const characters = characterList(page)
  await characters.nth(4).tap()
  await button(page, '下一步').tap()
  await expect(page.getByText('上次的讨论会被替换')).toBeVisible()
  await button(page, '确定').tap()
  await service.setNextReply({ ...start, ...timeoutAfterSuccess })
  await service.setNextReply({ file: start.file, action: 'get_latest_meeting_task', body: { code: 500 } })
  await button(page, '确认生成').tap()
  await button(page, '我知道了').tap()

  await characters.nth(4).tap()
  await characters.nth(5).tap()
  await button(page, '下一步').tap()
  await button(page, '跳过动画').tap()
  await expect(chatText(page, lastWords)).toHaveCount(1)
  await button(page, '上一步').tap()
  await expect(characters.nth(4)).toHaveAttribute('aria-pressed', 'true')
  expect(await service.requests(start.file, start.action)).toHaveLength(2)
})

test('a character that is deleted from the world is no longer selected for an unfinished story, and the selection is kept after a restart', async ({
  page,
  service,
}) => {
  await finishMeeting(page, service)
  await service.set('meetingFailure', '角色们吵散了')
  await button(page, '发表意见').tap()
  await button(page, '确定').tap()
  await button(page, '确认生成').tap()
  await expect(page.getByText('角色们吵散了')).toBeVisible()
  await service.set('meetingFailure', '')
  await page.goBack()
  await expect(page.getByRole('dialog', { name: '创建故事' })).toBeHidden()

  await service.set('residents.2', undefined)
  const list = { file: start.file, action: 'get_story_characters' }
  await service.setNextReply({ ...list, body: { code: 500 } })
  await button(page, '添加故事').first().tap()
  await button(page, '跳过动画').tap()
  await button(page, '上一步').tap()
  await expect(page.getByText('参会角色 4 人')).toBeVisible()
  await page.getByRole('tab', { name: '世界主角色' }).tap()
  await expect(page.getByText('参会角色 3 人')).toBeVisible()
  // The earlier discussion can still be opened, although one of its characters was deleted.
  await button(page, '下一步').tap()
  await button(page, '查看上次讨论').tap()
  // The earlier discussion can go on without the deleted character, even after the drawer was closed.
  await page.goBack()
  await expect(page.getByRole('dialog', { name: '创建故事' })).toBeHidden()
  await button(page, '添加故事').first().tap()
  await button(page, '跳过动画').tap()
  await button(page, '发表意见').tap()
  await button(page, '确定').tap()
  await button(page, '确认生成').tap()
  await button(page, '跳过动画').tap()
  const starts = await service.requests(start.file, start.action)
  expect(JSON.parse(starts.at(-1)!.body.attending_character_ids).map(Number)).toEqual([1, 3, 4])
  await button(page, '上一步').tap()
  const characters = characterList(page)
  for (const index of [3, 4]) await characters.nth(index).tap()
  await expect(page.getByText('参会角色 5 人')).toBeVisible()
  await page.goBack()
  await expect(page.getByRole('dialog', { name: '创建故事' })).toBeHidden()

  await page.reload()
  await button(page, '添加故事').first().tap()
  await button(page, '跳过动画').tap()
  await expect(chatText(page, lastWords)).toHaveCount(1)
  // The characters chosen now have not discussed the story yet. So the app does not generate a quest (the plan of the
  // story), but offers to start a new discussion.
  await button(page, '查看任务目标').tap()
  await expect(page.getByText('参会角色 5 人')).toBeVisible()
  await button(page, '下一步').tap()
  await expect(page.getByText('即将开始 AI 角色会议')).toBeVisible()
})

test('adding an opinion to an AI meeting of characters costs credits, and a user who declines the price keeps the earlier discussion and the plan of the story (任务目标)', async ({
  page,
  service,
}) => {
  await generateQuest(page, service)
  await expect(page.getByText('确认故事任务')).toBeVisible()
  const balance = await service.get('users.1.word_count')

  await button(page, '上一步').tap()
  const opinion = page.getByPlaceholder('输入你的意见')
  await opinion.fill('让血祭提前')
  await button(page, '发表意见').tap()
  await expect(page.getByText('意见不合规：包含血腥暴力内容')).toBeVisible()
  await button(page, '我知道了').tap()
  await opinion.fill('让她在渡口回头看一次')
  await button(page, '发表意见').tap()
  await expect(page.getByText('发表意见将重新预扣 2000 字包')).toBeVisible()
  await expect(page.getByText('现有的任务目标会作废')).toBeVisible()
  // The opinion above contains no forbidden words, so the app now asks about the price. Before answering, the user
  // types a forbidden opinion. This text must stay in the field and not be sent.
  await opinion.fill('让血祭提前')
  await button(page, '确定').tap()
  await button(page, '取消').tap()
  await expect(page.getByText('已取消生成')).toBeVisible()
  await expect(opinion).toHaveValue('让血祭提前')
  await opinion.fill('')
  await expect(chatText(page, '让她在渡口回头看一次')).toHaveCount(1)
  await button(page, '查看任务目标').tap()
  await expect(page.getByText('确认故事任务')).toBeVisible()
  expect(await service.get('users.1.word_count')).toBe(balance)

  await button(page, '上一步').tap()
  await button(page, '发表意见').tap()
  await button(page, '确定').tap()
  await button(page, '确认生成').tap()
  await button(page, '跳过动画').tap()
  await expect(chatText(page, '“让她在渡口回头看一次”——这话我记下了。')).toBeVisible()
  await expect(chatText(page, lastWords)).toHaveCount(1)
  // The question about the price waits for no request.
  await service.setNextReply({ ...query, held: true })
  await button(page, '查看任务目标').tap()
  await expect(page.getByText('生成任务目标将扣除 1500 字包')).toBeVisible()
})

test('a plan of a story (任务目标) that the user has paid for on another device is shown without paying again', async ({
  page,
  service,
}) => {
  await finishMeeting(page, service)
  await setAppVisible(page, false)
  await service.set('meetings.1.result.story_quest', { background: '灯册上多了一个名字。' })
  const meeting = page.waitForResponse(/query_meeting_task/)
  await setAppVisible(page, true)
  await (await meeting).finished()
  await button(page, '查看任务目标').tap()
  await expect(page.getByText('灯册上多了一个名字。')).toBeVisible()
})

test('a user whose login expires during an AI meeting of characters can leave the login page without signing in', async ({
  page,
  service,
}) => {
  await finishMeeting(page, service)
  await expireLogin(page, service)
  await button(page, '查看任务目标').tap()
  await button(page, '确定').tap()
  await expect(page.getByText('登录已过期，请重新登录')).toBeVisible()
  await page.goBack()
  await expect(page.getByText('登录后免费获取AI创作灵感')).toBeVisible()
})

test('if an opinion does not reach the AI meeting of characters, it is in its field again after a restart', async ({
  page,
  service,
}) => {
  await finishMeeting(page, service)
  const opinion = page.getByPlaceholder('输入你的意见')
  await opinion.fill('让她在渡口回头看一次')
  await button(page, '发表意见').tap()
  await button(page, '确定').tap()
  await button(page, '取消').tap()
  await expect(page.getByText('已取消生成')).toBeVisible()
  await page.reload()
  await button(page, '添加故事').first().tap()
  await button(page, '跳过动画').tap()
  await expect(opinion).toHaveValue('让她在渡口回头看一次')
})

test('on an iPhone, an opinion can be sent to an AI meeting of characters with one tap while the keyboard is open', async ({
  page,
  service,
}) => {
  // On iPhones, a tapped button takes the focus away from a text field, but does not get it.
  await page.addInitScript(() =>
    addEventListener('mousedown', (event) => {
      if (event.defaultPrevented || !(event.target as Element).closest('button')) return
      event.preventDefault()
      ;(document.activeElement as HTMLElement).blur()
    }),
  )
  await finishMeeting(page, service)
  await page.getByPlaceholder('输入你的意见').fill('让她在渡口回头看一次')
  // The keyboard leaves only this much of the screen.
  await page.setViewportSize({ width: 390, height: 508 })
  await expect(button(page, '查看任务目标')).toBeHidden()
  await button(page, '发表意见').tap()
  await expect(page.getByText('发表意见将重新预扣 2000 字包')).toBeVisible()
})

test('if the service refuses to look for the AI meeting of characters that the user has paid for, the user is not led to a new one', async ({
  page,
  service,
}) => {
  await generateQuest(page, service)
  await expect(page.getByText('确认故事任务')).toBeVisible()
  await page.reload()
  await service.setNextReply({
    file: start.file,
    action: 'get_latest_meeting_task',
    times: 2,
    body: { code: 0, msg: '操作太频繁' },
  })
  await button(page, '添加故事').first().tap()
  await button(page, '下一步').tap()
  await expect(page.getByText('暂时无法查询上次的角色会议')).toBeVisible()
  await button(page, '下一步').tap()
  await button(page, '跳过动画').tap()
  await button(page, '查看任务目标').tap()
  await expect(page.getByText('确认故事任务')).toBeVisible()
})

test('if the first AI meeting of characters fails while its drawer is closed, the user learns it when opening the drawer again', async ({
  page,
  service,
}) => {
  await service.set('meetingPolls', 1000)
  await prepareMeeting(page, service)
  // The user closes the drawer before the service replies that the meeting has started.
  await service.setNextReply({ ...start, held: true })
  await button(page, '确认生成').tap()
  await expect.poll(() => service.requests(start.file, start.action)).toHaveLength(1)
  await page.goBack()
  await expect(page.getByRole('dialog', { name: '创建故事' })).toBeHidden()
  await service.release()
  await expect.poll(() => service.get('meetings.1.status')).toBe(1)
  await service.set('meetings.1.status', 3)
  await button(page, '添加故事').first().tap()
  await expect(page.getByText('这次会议没有成功，请重新开会')).toBeVisible()
})

test('if AI fails to continue a meeting of characters or takes too long, the earlier discussion is still there', async ({
  page,
  service,
}) => {
  await generateQuest(page, service)
  await button(page, '上一步').tap()
  await service.set('meetingFailure', '角色们吵散了')
  const opinion = page.getByPlaceholder('输入你的意见')
  await opinion.fill('让她在渡口回头看一次')
  await button(page, '发表意见').tap()
  await button(page, '确定').tap()
  await button(page, '确认生成').tap()
  await expect(page.getByText('角色们吵散了')).toBeVisible()
  await button(page, '查看任务目标').tap()
  await expect(page.getByText('确认故事任务')).toBeVisible()
  await page.goBack()
  await expect(page.getByRole('dialog', { name: '创建故事' })).toBeHidden()

  await button(page, '添加故事').first().tap()
  await button(page, '跳过动画').tap()
  await expect(chatText(page, lastWords)).toHaveCount(1)
  await expect(opinion).toHaveValue('让她在渡口回头看一次')
  expect(await service.requests(start.file, start.action)).toHaveLength(2)

  await service.set('meetingFailure', '')
  await service.set('meetingPolls', 1000)
  await button(page, '发表意见').tap()
  await button(page, '确定').tap()
  await button(page, '确认生成').tap()
  await expect(page.getByRole('log').getByRole('status')).toBeVisible()
  await page.goBack()
  await expect(page.getByRole('dialog', { name: '创建故事' })).toBeHidden()
  await service.set('meetings.3.created_at', '2026-01-01 12:00:00')
  // The first reply says that the meeting is still running, which has taken too long. Then the connection breaks when
  // the app loads the earlier discussion.
  await service.setNextReply({ ...query, delay: 1 })
  await service.setNextReply({ ...query, drop: true })
  await button(page, '添加故事').first().tap()
  await button(page, '下一步').tap()
  await expect(page.getByText('这次会议没有成功，已恢复上次的讨论')).toBeVisible()
  await button(page, '跳过动画').tap()
  await expect(chatText(page, lastWords)).toHaveCount(1)
})

test('if a new AI meeting of characters fails, the user still has the earlier discussion and the plan of the story (任务目标) that was written from it', async ({
  page,
  service,
}) => {
  await generateQuest(page, service)
  for (const name of ['上一步', '上一步']) await button(page, name).tap()
  const characters = characterList(page)
  await characters.nth(4).tap()
  await service.set('meetingFailure', '角色们吵散了')
  await button(page, '下一步').tap()
  await button(page, '确定').tap()
  await button(page, '确认生成').tap()
  await expect(page.getByText('角色们吵散了')).toBeVisible()
  await expect(chatText(page, lastWords)).toHaveCount(1)
  // One character is new. It has not taken part in this discussion and would not take part if the others went on, so the
  // user is not charged for that.
  await page.getByPlaceholder('输入你的意见').fill('让她在渡口回头看一次')
  await button(page, '发表意见').tap()
  await expect(page.getByText('参会角色 5 人')).toBeVisible()

  // The user wants to choose other characters, but closes the app after removing the old ones.
  for (let index = 0; index < 5; index++) await characters.nth(index).tap()
  await expect(page.getByText('参会角色 0 人')).toBeVisible()
  await page.reload()
  await button(page, '添加故事').first().tap()
  await button(page, '跳过动画').tap()
  await expect(chatText(page, lastWords)).toHaveCount(1)
  // A quest written from this discussion would leave out the new character, so the user removes it again.
  await button(page, '查看任务目标').tap()
  await characters.nth(4).tap()
  await button(page, '下一步').tap()
  await button(page, '查看上次讨论').tap()
  await button(page, '查看任务目标').tap()
  await expect(page.getByText('确认故事任务')).toBeVisible()
})
