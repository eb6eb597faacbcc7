import type { Page } from '@playwright/test'
import { button, expect, test } from './scene'

const call = { file: 'character_creator.php', action: 'get_character_stories' }
const stories = (page: Page) => page.getByRole('article')
const choices = (page: Page, label: string) => page.getByRole('radiogroup', { name: label })
const open = (page: Page) => page.goto('/#/pages/character-stories/character-stories?id=1')

test('a category chosen while more stories are loading shows only its own stories', async ({
  page,
  service,
}) => {
  await open(page)
  await expect(page.getByRole('heading', { name: '沈渡的故事' })).toBeVisible()
  await expect(stories(page)).toHaveCount(20)
  await expect(choices(page, '一级分类').getByRole('radio')).toHaveCount(4)

  await service.setNextReply({ ...call, held: true })
  const late = page.waitForResponse((reply) => reply.url().includes('page=2'))
  await page.mouse.wheel(0, 9000)
  await expect.poll(async () => (await service.requests(call.file, call.action)).length).toBe(2)
  await button(page, '更多').tap()
  await page.getByRole('radio', { name: '都市' }).tap()
  await expect(button(page, '更多')).toHaveAttribute('aria-pressed', 'true')
  const own = stories(page).filter({ hasText: '都市' })
  await expect(own.first()).toBeVisible()
  await service.release()
  await late
  await expect(page.getByText('没有更多了')).toBeVisible()
  expect(await stories(page).count()).toBe(await own.count())
})

test('a user who has chosen a category without stories can choose another one', async ({ page, service }) => {
  await open(page)
  await expect(stories(page)).toHaveCount(20)
  await service.setNextReply({ ...call, body: { code: 200, data: { list: [], total: 0, categories: [] } } })
  await choices(page, '一级分类').getByRole('radio').last().tap()
  await expect(page.getByText('暂无参与的故事')).toBeVisible()
  await expect(button(page, '筛选')).toBeVisible()
  await page.getByRole('radio', { name: '全部' }).first().tap()
  await expect(stories(page)).toHaveCount(20)
})

test('the sheet behind 更多 also closes if the user taps the category that is already chosen', async ({
  page,
}) => {
  await open(page)
  const sheet = page.getByRole('dialog', { name: '全部分类' })
  const chooseInSheet = async () => {
    await button(page, '更多').first().tap()
    await sheet.getByRole('radio', { name: '都市' }).tap()
    await expect(sheet).toBeHidden()
  }
  await chooseInSheet()
  await chooseInSheet()
  await expect(button(page, '更多').first()).toHaveAttribute('aria-pressed', 'true')
})

test('the filter sheet applies a new category on 确认, without the subcategory of the old one', async ({
  page,
  service,
}) => {
  const categories = { 悬疑: ['群像'], 古言: ['治愈'] }
  const list = [
    { id: 40, title: '归舟', heat: 12345, character_count: 6, characters: [{ id: 2, name: '苏晴' }] },
  ]
  await service.setNextReply({ ...call, body: { code: 200, data: { list, total: 1, categories } }, times: 9 })
  await open(page)
  await expect(page.getByText('🔥 热度 1.2万')).toBeVisible()
  await button(page, '筛选').tap()
  const sheet = page.getByRole('dialog', { name: '筛选' })
  await sheet.getByRole('radio', { name: '悬疑' }).tap()
  await sheet.getByRole('radio', { name: '群像' }).tap()
  await sheet.getByRole('radio', { name: '古言' }).tap()
  await button(page, '确认').tap()
  await expect(choices(page, '二级分类').getByRole('radio', { name: '全部' })).toBeChecked()
  const lastQuery = async () => {
    const { url } = (await service.requests(call.file, call.action)).at(-1)!
    return Object.fromEntries(new URL(url, service.origin).searchParams)
  }
  await expect.poll(lastQuery).toMatchObject({ primary_category: '古言' })
  expect(await lastQuery()).not.toHaveProperty('secondary_category')

  await button(page, '故事角色').tap()
  await expect(page).toHaveURL(/story-detail\?id=40&tab=characters$/)
})

test('stories that failed to load can be retried', async ({ page, service }) => {
  await service.setNextReply({ ...call, drop: true, times: 4 })
  await service.setNextReply({ ...call, action: 'get_character_detail', drop: true, times: 4 })
  await open(page)
  await expect(page.getByText('加载失败')).toBeVisible()
  await expect(page.getByRole('heading', { name: '角色的故事' })).toBeVisible()
  await service.reset()
  await page.getByRole('button', { name: /重试/ }).tap()
  await expect(stories(page)).toHaveCount(20)
  await expect(page.getByRole('heading', { name: '沈渡的故事' })).toBeVisible()
})
