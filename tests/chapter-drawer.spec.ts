import type { Page } from '@playwright/test'
import type { MeetingRow } from '../service/worlds/rows'
import { noMeeting } from '../src/components/meeting/useMeeting'
import { emptyPlan, meetingSubject, type ChapterPlan } from '../src/pages/story-detail/chapter-drawer/plan'
import { drag } from './drag'
import { button, expect, errorAfterSuccess, timeoutAfterSuccess, signIn, test, type Service } from './scene'

const worldview = 'worldview.php'
const credits = (service: Service) => service.get('users.1.word_count')
const drawer = (page: Page) => page.getByRole('dialog', { name: '创建章节' })
const said = (page: Page, text: string) => page.getByRole('log').getByText(text)
const [firstLine, lastLine] = [
  '先说好，我不当那个最后才知道真相的人。',
  '就写这个吧。开头下雨，结尾不许下雨。',
]

const agree = (page: Page) => button(page, '确定').tap()
async function agreeToPrice(page: Page) {
  await agree(page)
  await button(page, '确认生成').tap()
}

/** Opens a story as its author. The last chapter of story 42 has a text, so the next one can be created. */
async function openStory(page: Page, service: Service, id = 42) {
  await signIn(page, service)
  await page.goto(`/#/pages/story-detail/story-detail?id=${id}`)
}
const openDrawer = (page: Page) => button(page, '+ 创建章节').tap()

/**
 * Chooses three characters and starts a meeting, in which they discuss the new chapter. Stops at the question about
 * the price.
 */
async function callMeeting(page: Page) {
  await openDrawer(page)
  await drawer(page).getByRole('slider', { name: '目标字数' }).press('End')
  await expect(page.getByText('5000 字')).toBeVisible()
  await button(page, '下一步').tap()
  for (const name of [/陈泊/, /叶声/, /裴照/]) await drawer(page).getByRole('button', { name }).tap()
  await button(page, '开始会议').tap()
}

/**
 * The stored plan for a new chapter. The user has paid for a meeting, in which the characters discuss the chapter. In
 * the next step, AI would write the quest: what the chapter is about.
 */
const planAfterMeeting: ChapterPlan = {
  ...emptyPlan(),
  step: 3,
  appearing: ['15', '17'],
  attending: ['15', '17'],
  meeting: {
    ...noMeeting(),
    task_id: 1,
    held: 1,
    discussion: [{ speaker: '陈泊', character_id: 15, action: '', content: '灯灭了。', is_user: false }],
    cost: 700,
  },
}
planAfterMeeting.meeting.subject = meetingSubject(planAfterMeeting)
const quest = { task_id: 1, story_quest: { background: '北岸的灯灭了七盏。', opening_hook: '灯下没有影子' } }

/** Stores an unfinished plan on the device, and opens the drawer, where the user can continue with it. */
async function openPlan(page: Page, service: Service, plan: ChapterPlan) {
  await service.set('meetings.1', {
    id: 1,
    user_id: 1,
    worldview_id: 1,
    turn: 1,
    status: 2,
    result: {},
  } as MeetingRow)
  await page.addInitScript((kept) => {
    if (!sessionStorage.getItem('has-plan')) localStorage.setItem('world_chapter:1:42', kept)
    sessionStorage.setItem('has-plan', 'yes')
  }, JSON.stringify(plan))
  await openStory(page, service)
  await openDrawer(page)
}

test('swiping over the slider does not change the length of the chapter, and dragging the knob does', async ({
  page,
  service,
}) => {
  await openStory(page, service)
  await openDrawer(page)
  const slider = drawer(page).getByRole('slider', { name: '目标字数' })
  // Waits until the drawer has stopped moving.
  await slider.hover({ trial: true })
  const { x, y, width, height } = (await slider.boundingBox())!
  const from = { x: x + width * 0.9, y: y + height / 2 }
  await drag(page, from, { x: from.x, y: from.y + 120 }, true)
  await drag(page, from, { x: from.x - 20, y: from.y - 120 }, true)
  await expect(slider).toHaveValue('3000')
  await drag(page, { x: x + width / 3, y: from.y }, { x: x + width - 11, y: from.y }, true)
  await expect(drawer(page).getByText('5000 字')).toBeVisible()
})

test('the user creates a chapter: the characters discuss it in a meeting, then AI suggests its goal and title', async ({
  page,
  service,
}) => {
  await service.set('meetingPolls', 0)
  await openStory(page, service)
  await callMeeting(page)
  await button(page, '确认生成').tap()
  await expect(page.getByRole('log').getByText('|')).toBeVisible()
  await button(page, '跳过动画').tap()
  for (const text of [firstLine, lastLine]) await expect(said(page, text)).toHaveCount(1)
  await expect(page.getByRole('log').getByText('|')).toBeHidden()
  const paid = await credits(service)
  await button(page, '继续讨论').tap()
  await expect(page.getByText('继续讨论将重新预扣 2000 字包，结束后返还差额。是否继续？')).toBeVisible()
  await button(page, '取消').tap()
  await expect(said(page, lastLine)).toHaveCount(1)
  expect(await credits(service)).toBe(paid)

  await button(page, '查看任务目标').tap()
  await agreeToPrice(page)
  await expect(page.getByText('冲突/危机')).toBeVisible()
  await button(page, '确认生成').waitFor({ state: 'hidden' })
  await page.touchscreen.tap(100, 20)
  await expect(drawer(page)).toBeHidden()
  await openDrawer(page)
  await expect(page.getByText('冲突/危机')).toBeVisible()
  expect(await credits(service)).toBe(paid - 1500)

  await service.setNextReply({ file: worldview, action: 'generate_story_name', drop: true })
  await button(page, '下一步').tap()
  await agreeToPrice(page)
  await expect(page.getByText('没有收到答复，内容可能仍在生成')).toBeVisible()
  await button(page, '我知道了').tap()
  await expect(page.getByText('点击填入')).toHaveCount(5)
  // The titles are kept, so going back and forth costs nothing.
  await button(page, '上一步').tap()
  await button(page, '下一步').tap()
  await expect(page.getByText('点击填入')).toHaveCount(5)
  const title = page.getByRole('textbox', { name: '章节标题' })
  await title.fill('血祭之夜')
  await button(page, '下一步').tap()
  await expect(page.getByText('标题不合规：包含血腥暴力内容')).toBeVisible()
  await button(page, '我知道了').tap()
  await title.fill('第八盏灯')
  await service.setNextReply({ file: worldview, action: 'check_title_pen', held: true })
  await button(page, '下一步').dblclick()
  await expect(page.getByText('正在审核内容是否合规')).toBeVisible()
  // The service is checking the title for forbidden words. Text typed now would not be checked, so the field must
  // ignore it.
  await title.pressSequentially('血祭')
  await service.release()
  await expect(page.getByText('章节创建成功')).toBeVisible()
  await button(page, '进入章节详情').tap()
  await expect(page).toHaveURL(/world-story-chapter\?id=\d+$/)
  await page.goBack()
  await expect(button(page, /第八盏灯/)).toBeVisible()
  await expect(drawer(page)).toBeHidden()
  expect(await service.requests(worldview, 'create_chapter')).toMatchObject([{ body: { title: '第八盏灯' } }])
})

test('the AI discussion in which characters plan a new chapter is still there after going back, and after a restart of the app', async ({
  page,
  service,
}) => {
  await service.set('meetingPolls', 1)
  await openStory(page, service)
  await callMeeting(page)
  const start = { file: worldview, action: 'start_chapter_meeting' }
  // The reply is an error, but it contains the id of the meeting (the discussion of the characters). So the meeting
  // has started.
  await service.setNextReply({
    ...start,
    ...errorAfterSuccess,
    body: { ...errorAfterSuccess.body, task_id: 1 },
    held: true,
  })
  await button(page, '确认生成').tap()
  await expect.poll(() => service.requests(start.file, start.action)).toHaveLength(1)
  await page.goBack()
  await expect(drawer(page)).toBeHidden()
  await openDrawer(page)
  await expect(page.getByText('角色们正在讨论本章剧情中')).toBeVisible()
  await service.release()
  await expect.poll(() => service.requests(worldview, 'query_chapter_meeting_task')).toHaveLength(1)
  await page.waitForFunction(() => /"task_id":"?1\b/.test(localStorage.getItem('world_chapter:1:42') ?? ''))

  // The app is restarted, and then the first request for the meeting (the discussion of the characters) fails.
  await page.reload()
  await service.setNextReply({ file: worldview, action: 'query_chapter_meeting_task', drop: true })
  await openDrawer(page)
  await button(page, '跳过动画').tap()
  await expect(said(page, lastLine)).toHaveCount(1)

  // The user has changed neither the characters nor the wishes for the plot. So the old meeting (the discussion of
  // the characters) can be opened again, and nothing new is paid for.
  await button(page, '上一步').tap()
  await button(page, '开始会议').tap()
  await button(page, '查看上次讨论').tap()
  await expect(said(page, lastLine)).toHaveCount(1)
  expect(await service.requests(start.file, start.action)).toHaveLength(1)
})

test('when characters discuss a chapter, their messages stay on the screen if the service refuses to continue the discussion', async ({
  page,
  service,
}) => {
  await openPlan(page, service, { ...planAfterMeeting, quest })
  const opinion = page.getByPlaceholder('发表你的意见')
  await opinion.fill('让她在渡口回头看一次')
  const start = { file: worldview, action: 'start_chapter_meeting' }
  await service.setNextReply({ ...start, status: 402, body: { code: 402, msg: '余额还差一点' } })
  await button(page, '继续讨论').tap()
  await expect(page.getByText('现有的任务目标会作废')).toBeVisible()
  await agreeToPrice(page)
  await expect(page.getByText('余额还差一点，是否跳转到会员页面？')).toBeVisible()
  await button(page, '取消').tap()
  // The reply is an error without the id of a meeting (a discussion of the characters), but a meeting may have
  // started.
  await service.setNextReply({ ...start, ...errorAfterSuccess })
  await button(page, '继续讨论').tap()
  await agreeToPrice(page)
  await expect(page.getByText('服务器繁忙')).toBeVisible()
  await button(page, '我知道了').tap()
  await expect(said(page, '让她在渡口回头看一次')).toHaveCount(1)
  await expect(page.getByText('本次角色会议共消耗 700 字包')).toBeVisible()
  await button(page, '查看任务目标').tap()
  await expect(page.getByText('北岸的灯灭了七盏。')).toBeVisible()

  await button(page, '上一步').tap()
  await button(page, '上一步').tap()
  const warning = page.getByText('重新开会将替换上次的讨论和任务目标')
  await expect(warning).toBeHidden()
  await drawer(page).getByRole('button', { name: /裴照/ }).tap()
  await expect(warning).toBeVisible()
  await button(page, '开始会议').tap()
  await button(page, '仍要生成').tap()
  await button(page, '取消').tap()
  await expect(page.getByText('创建会议任务失败')).toBeVisible()
  await button(page, '我知道了').tap()
  await drawer(page).getByRole('button', { name: /裴照/ }).tap()
  await button(page, '开始会议').tap()
  await button(page, '查看上次讨论').tap()
  await expect(said(page, '灯灭了。')).toHaveCount(1)

  // The user has sent an opinion above, but the reply was an error. So 继续讨论 (continue the discussion) sends the same
  // opinion again.
  await service.set('meetingPolls', 0)
  await button(page, '继续讨论').tap()
  await button(page, '仍要生成').tap()
  await agreeToPrice(page)
  await button(page, '跳过动画').tap()
  await expect(said(page, '“让她在渡口回头看一次”——这话我记下了。')).toHaveCount(1)
  await expect(said(page, '灯灭了。')).toHaveCount(1)
  const starts = await service.requests(start.file, start.action)
  expect(starts.at(-1)!.body).toMatchObject({ parent_task_id: 1, attending_character_ids: '["15","17"]' })
  await button(page, '查看任务目标').tap()
  await expect(page.getByText('生成任务目标将扣除 1500 字包')).toBeVisible()
})

test('a character meeting continues without characters who are no longer in the story, even if the service sends no new id for it', async ({
  page,
  service,
}) => {
  await openPlan(page, service, { ...planAfterMeeting, quest, attending: ['15', '404', '17'] })
  const result = { discussion: [{ speaker: '叶声', content: '船来了。' }], actual_cost: 300 }
  await service.set('meetings.1.result', result)
  await service.setNextReply({ file: worldview, action: 'start_chapter_meeting', body: { code: 200 } })
  const stillRuns = { code: 200, data: { status: 'running' } }
  await service.setNextReply({ file: worldview, action: 'query_chapter_meeting_task', body: stillRuns })
  await button(page, '继续讨论').tap()
  await agreeToPrice(page)
  await expect.poll(() => service.requests(worldview, 'query_chapter_meeting_task')).toHaveLength(1)
  const [start] = await service.requests(worldview, 'start_chapter_meeting')
  expect(start!.body.attending_character_ids).toBe('["15","17"]')
  await page.goBack()
  await expect(drawer(page)).toBeHidden()
  await openDrawer(page)
  await expect(said(page, '船来了。')).toHaveCount(1)
  // The quest (what the new chapter is about) is older than the last messages of the characters. So the app offers to
  // write a new quest.
  await button(page, '查看任务目标').tap()
  await expect(page.getByText('生成任务目标将扣除 1500 字包')).toBeVisible()
})

test('a meeting of characters about a new chapter cannot continue if only one of them is left: the user chooses others, or goes back to the earlier messages', async ({
  page,
  service,
}) => {
  const cast = Array.from({ length: 11 }, (_, place) => place + 5)
  await service.set('worldStories.42.supporting_character_ids', cast)
  const plan = { ...planAfterMeeting, appearing: cast.map(String), attending: ['15', '404'] }
  await openPlan(page, service, {
    ...plan,
    meeting: { ...planAfterMeeting.meeting, subject: meetingSubject(plan) },
  })
  await button(page, '上一步').tap()
  await button(page, '下一步').tap()
  await button(page, '查看上次讨论').tap()
  await button(page, '继续讨论').tap()
  await expect(page.getByText('请选择2-10个参会角色')).toBeVisible()
  await button(page, '我知道了').tap()
  await expect(page.getByText('选择本章出场角色')).toBeVisible()
  await button(page, '下一步').tap()
  const picker = page.getByRole('dialog', { name: '选择参加会议的角色' })
  await picker.getByRole('button', { name: '取消' }).tap()
  await button(page, '下一步').tap()
  await button(page, '查看上次讨论').tap()
  await expect(said(page, '灯灭了。')).toHaveCount(1)
})

test('characters can discuss a new chapter again although nothing about it has changed, and in a story with many characters others can take part', async ({
  page,
  service,
}) => {
  await service.set('meetingPolls', 0)
  const cast = Array.from({ length: 11 }, (_, place) => place + 5)
  await service.set('worldStories.42.supporting_character_ids', cast)
  const plan = { ...planAfterMeeting, appearing: [...cast.map(String), '17'], quest }
  await openPlan(page, service, {
    ...plan,
    meeting: { ...planAfterMeeting.meeting, subject: meetingSubject(plan) },
  })
  await button(page, '上一步').tap()
  await button(page, '下一步').tap()
  await expect(page.getByText('重新开会将替换上次的讨论和任务目标')).toBeVisible()
  await button(page, '重新开会').tap()
  const picker = page.getByRole('dialog', { name: '选择参加会议的角色' })
  await picker.getByRole('listitem').getByRole('button', { pressed: false }).first().tap()
  await picker.getByRole('button', { name: '开始会议' }).tap()
  await button(page, '确认生成').tap()
  await button(page, '跳过动画').tap()
  await expect(said(page, firstLine)).toHaveCount(1)
  await expect(said(page, '灯灭了。')).toHaveCount(0)
  const [{ body }] = await service.requests(worldview, 'start_chapter_meeting')
  expect(JSON.parse(body.attending_character_ids)).toHaveLength(3)
  expect(body.parent_task_id).toBeUndefined()
})

test('if a meeting of characters about a new chapter fails before any of them speaks, the user has to repeat it to get a goal for the chapter (任务目标)', async ({
  page,
  service,
}) => {
  await service.set('meetingPolls', 0)
  await service.set('meetingFailure', '角色们吵散了')
  await openStory(page, service)
  await callMeeting(page)
  await button(page, '确认生成').tap()
  await expect(page.getByText('角色们吵散了')).toBeVisible()
  await button(page, '我知道了').tap()
  const opinion = page.getByPlaceholder('发表你的意见')
  await opinion.fill('让她在渡口回头看一次')
  await button(page, '继续讨论').tap()
  await agreeToPrice(page)
  await button(page, '我知道了').tap()
  await expect(said(page, '让她在渡口回头看一次')).toHaveCount(1)
  await expect(button(page, '查看任务目标')).toBeDisabled()

  // The characters' discussion has failed, so the user starts it again. The characters have not replied to the user's
  // opinion, so the app puts it back into the input field.
  await service.set('meetingFailure', '')
  await button(page, '上一步').tap()
  await button(page, '开始会议').tap()
  await button(page, '确认生成').tap()
  await button(page, '跳过动画').tap()
  await expect(opinion).toHaveValue('让她在渡口回头看一次')
  await expect(button(page, '查看任务目标')).toBeEnabled()
})

test('if a meeting of characters about a new chapter fails and the user then chooses others, only these discuss the chapter, even after a restart of the app', async ({
  page,
  service,
}) => {
  await service.set('meetingPolls', 0)
  await service.set('meetingFailure', '角色们吵散了')
  await openStory(page, service)
  await callMeeting(page)
  await button(page, '确认生成').tap()
  await button(page, '我知道了').tap()
  await button(page, '上一步').tap()
  await drawer(page).getByRole('button', { name: /叶声/ }).tap()
  await button(page, '开始会议').tap()
  // The app is closed while the user is asked to confirm the price.
  await button(page, '确认生成').waitFor()
  await page.reload()
  await openDrawer(page)
  await button(page, '开始会议').tap()
  await button(page, '确认生成').tap()
  await button(page, '我知道了').tap()

  await service.set('meetingFailure', '')
  await button(page, '继续讨论').tap()
  await agreeToPrice(page)
  await button(page, '跳过动画').tap()
  const starts = await service.requests(worldview, 'start_chapter_meeting')
  const { parent_task_id, attending_character_ids } = starts.at(-1)!.body
  expect([Number(parent_task_id), attending_character_ids]).toEqual([2, '["15","19"]'])
})

test('if a new meeting of characters about a chapter fails, the user can return to the last discussion and the goal of the chapter (任务目标) that was written from it', async ({
  page,
  service,
}) => {
  await openPlan(page, service, { ...planAfterMeeting, quest })
  await button(page, '上一步').tap()
  const newcomer = drawer(page).getByRole('button', { name: /裴照/ })
  await newcomer.tap()
  await service.set('meetingPolls', 1000)
  await button(page, '开始会议').tap()
  await button(page, '确认生成').tap()
  await expect.poll(() => service.requests(worldview, 'query_chapter_meeting_task')).toHaveLength(1)
  // The meeting fails after a restart of the app.
  await page.reload()
  await service.set('meetingFailure', '角色们吵散了')
  await service.set('meetings.2.polls', 0)
  await openDrawer(page)
  await expect(page.getByText('角色们吵散了')).toBeVisible()
  await button(page, '我知道了').tap()
  await expect(page.getByText('重新开会将替换上次的讨论和任务目标')).toBeVisible()

  await newcomer.tap()
  await button(page, '开始会议').tap()
  await button(page, '查看上次讨论').tap()
  await expect(said(page, '灯灭了。')).toHaveCount(1)
  await button(page, '查看任务目标').tap()
  await expect(page.getByText('北岸的灯灭了七盏。')).toBeVisible()

  // The characters who were invited to the failed meeting do not take part when the last discussion is continued.
  await button(page, '上一步').tap()
  await service.set('meetingFailure', '')
  await service.set('meetingPolls', 0)
  await button(page, '继续讨论').tap()
  await agreeToPrice(page)
  await button(page, '跳过动画').tap()
  const starts = await service.requests(worldview, 'start_chapter_meeting')
  expect(starts.at(-1)!.body).toMatchObject({ parent_task_id: 1, attending_character_ids: '["15","17"]' })
})

test('after going back to the first step and restarting the app, the user still has the discussion about a new chapter and its goal (任务目标)', async ({
  page,
  service,
}) => {
  await openPlan(page, service, { ...planAfterMeeting, quest })
  await button(page, '上一步').tap()
  await button(page, '上一步').tap()
  await button(page, '取消').tap()
  await expect(drawer(page)).toBeHidden()
  await page.reload()
  await openDrawer(page)
  await button(page, '下一步').tap()
  await button(page, '开始会议').tap()
  await button(page, '查看上次讨论').tap()
  await expect(said(page, '灯灭了。')).toHaveCount(1)
  await button(page, '查看任务目标').tap()
  await expect(page.getByText('北岸的灯灭了七盏。')).toBeVisible()
})

test('a chapter goal that was paid for appears even if the reply was lost, and a user without enough credits is offered more', async ({
  page,
  service,
}) => {
  await openPlan(page, service, planAfterMeeting)
  const write = { file: worldview, action: 'generate_chapter_quest' }
  await service.setNextReply({ ...write, status: 402, body: { code: 402 } })
  await button(page, '查看任务目标').tap()
  await agreeToPrice(page)
  await expect(page.getByText('字包不足，请先充值字包。是否跳转到会员页面？')).toBeVisible()
  await button(page, '取消').tap()
  await expect(page.getByText('暂无任务目标')).toBeVisible()
  await expect(button(page, '下一步')).toBeDisabled()

  await button(page, '上一步').tap()
  await service.setNextReply({ ...write, ...timeoutAfterSuccess })
  await button(page, '查看任务目标').tap()
  await agreeToPrice(page)
  await expect(page.getByText('冲突/危机')).toBeVisible()
  expect(await service.requests(write.file, write.action)).toHaveLength(2)
})

test('a goal for a new chapter (任务目标) that AI finishes writing only after a restart of the app is shown, and is charged once', async ({
  page,
  service,
}) => {
  await openPlan(page, service, planAfterMeeting)
  const before = await credits(service)
  await service.setNextReply({ file: worldview, action: 'generate_chapter_quest', drop: true })
  await button(page, '查看任务目标').tap()
  await agreeToPrice(page)
  await expect(page.getByText('费用也可能已经扣除')).toBeVisible()
  await page.reload()
  await openDrawer(page)
  await service.setNextReply({ file: worldview, action: 'query_chapter_meeting_task', drop: true })
  await button(page, '查看任务目标').tap()
  await expect(page.getByText('暂时无法确认任务目标是否已经写好')).toBeVisible()
  await button(page, '我知道了').tap()
  await button(page, '查看任务目标').tap()
  await expect(page.getByText('再次生成会另外扣费')).toBeVisible()
  await button(page, '再等等').tap()

  // The service has not carried out the request for the quest (what the new chapter is about). Send the same request
  // again from here, as if the service had needed until now to write the quest.
  const [request] = await service.requests(worldview, 'generate_chapter_quest')
  const { url, method, headers, body } = request!
  const { authorization, 'content-type': type } = headers as Record<string, string>
  const sent = { method, headers: { authorization, 'content-type': type }, body: JSON.stringify(body) }
  expect((await fetch(new URL(url, service.origin), sent)).ok).toBe(true)
  await button(page, '查看任务目标').tap()
  await expect(page.getByText('冲突/危机')).toBeVisible()
  expect(await credits(service)).toBe(before - 1500)
})

test('suggested chapter titles stay if AI sends no new ones, and a chapter is created once even if the reply is lost', async ({
  page,
  service,
}) => {
  const suggestions = [{ title: '灯下无影', speaker: '陈泊' }]
  const titles = { suggestions, offered: ['灯下无影'], chosen: -1 }
  await openPlan(page, service, { ...planAfterMeeting, step: 5, quest, titles })
  await button(page, '上一步').tap()
  await button(page, '下一步').tap()
  await expect(button(page, /灯下无影/)).toBeVisible()
  const name = { file: worldview, action: 'generate_story_name' }
  await service.setNextReply({ ...name, status: 500, body: { code: 500, msg: '起名的人走开了' } })
  await button(page, '重新生成').tap()
  await agreeToPrice(page)
  await expect(page.getByText('起名的人走开了')).toBeVisible()
  await button(page, '我知道了').tap()
  await service.setNextReply({ ...name, lose: true })
  await button(page, '重新生成').tap()
  await button(page, '仍要生成').tap()
  await agreeToPrice(page)
  await expect(page.getByText('费用也可能已经扣除')).toBeVisible()
  await button(page, '我知道了').tap()
  await button(page, /灯下无影/).tap()

  const create = { file: worldview, action: 'create_chapter' }
  await service.setNextReply({ ...create, ...timeoutAfterSuccess })
  await service.setNextReply({ file: worldview, action: 'get_story_chapters', drop: true })
  await button(page, '下一步').tap()
  await expect(page.getByText('生成失败，请重试')).toBeVisible()
  await button(page, '我知道了').tap()
  await button(page, '下一步').tap()
  await expect(page.getByText('章节创建成功')).toBeVisible()
  await button(page, '留在当前页').tap()
  await expect(button(page, /灯下无影/)).toHaveCount(1)
  expect(await service.requests(create.file, create.action)).toHaveLength(1)
})

test('a chapter whose creation got no reply appears in the story when the user tries to create the next one', async ({
  page,
  service,
}) => {
  const form = { ...planAfterMeeting.form, title: '灯下无影' }
  await openPlan(page, service, { ...planAfterMeeting, step: 5, quest, form })
  await expect(button(page, '下一步')).toBeVisible()
  await service.setNextReply({ file: worldview, action: 'create_chapter', ...timeoutAfterSuccess })
  await service.setNextReply({ file: worldview, action: 'get_story_chapters', drop: true })
  await button(page, '下一步').tap()
  await expect(page.getByText('生成失败，请重试')).toBeVisible()
  await button(page, '我知道了').tap()
  await page.goBack()
  await openDrawer(page)
  await expect(page.getByText('请先完成上一章的创作并保存后，再开启新的章节。')).toBeVisible()
  await expect(page.getByText('灯下无影')).toBeVisible()
})

test('a chapter whose creation got no reply is not created again after a restart of the app', async ({
  page,
  service,
}) => {
  await openPlan(page, service, {
    ...planAfterMeeting,
    step: 5,
    quest,
    form: { ...planAfterMeeting.form, title: '灯下无影' },
  })
  await expect(button(page, '下一步')).toBeVisible()
  await service.setNextReply({ file: worldview, action: 'create_chapter', ...timeoutAfterSuccess })
  await service.setNextReply({ file: worldview, action: 'get_story_chapters', drop: true })
  await button(page, '下一步').tap()
  await expect(page.getByText('生成失败，请重试')).toBeVisible()

  // The service has created the chapter. Another chapter can only be created if the last one has a text, so add a
  // text to it, as if the user had written it.
  const { id } = Object.values<{ id: number }>(await service.get('worldChapters')).at(-1)!
  await service.set(`worldChapters.${id}.actual_word_count`, 3000)
  await page.reload()
  await openDrawer(page)
  await expect(page.getByText('填写本章目标字数')).toBeVisible()
  await button(page, '下一步').tap()
  await expect(button(page, '开始会议')).toBeDisabled()
})

test('in a story with many characters, the user chooses who discusses the next chapter, but main characters cannot be left out', async ({
  page,
  service,
}) => {
  await openStory(page, service, 39)
  await openDrawer(page)
  await button(page, '下一步').tap()
  const members = drawer(page).getByRole('listitem').getByRole('button')
  await expect(members).toHaveCount(14)
  for (let place = 0; place < 11; place++) await members.nth(place).tap()
  await button(page, '下一步').tap()

  const picker = page.getByRole('dialog', { name: '选择参加会议的角色' })
  const others = picker.getByRole('listitem').getByRole('button')
  await expect(others.nth(11)).toBeDisabled()
  await others.first().tap()
  await expect(page.getByText('主角必须参会，不能取消选择')).toBeVisible()
  await button(page, '我知道了').tap()
  for (let place = 2; place < 11; place++) await others.nth(place).tap()
  await expect(picker.getByRole('button', { pressed: true })).toHaveCount(10)
  await picker.getByRole('button', { name: '开始会议' }).tap()
  await button(page, '确认生成').tap()
  await expect(page.getByText('角色们正在讨论本章剧情中')).toBeVisible()
  const [{ body }] = await service.requests(worldview, 'start_chapter_meeting')
  expect(
    [body.appearing_character_ids, body.attending_character_ids].map((ids) => JSON.parse(ids).length),
  ).toEqual([11, 10])
})
