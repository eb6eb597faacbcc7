import type { Page } from '@playwright/test'
import { button, expect, signIn, test, type Service } from './scene'

async function openDrawer(page: Page, service: Service, world = 1) {
  await signIn(page, service)
  await page.goto(`/#/pages/world-detail/world-detail?id=${world}`)
  await button(page, '添加故事').first().tap()
}

/** Goes from the first step to the cast, and chooses the first `count` characters. */
async function chooseCast(page: Page, count: number) {
  await button(page, '下一步').tap()
  const characters = page.getByRole('dialog', { name: '创建故事' }).getByRole('listitem').getByRole('button')
  for (let index = 0; index < count; index++) await characters.nth(index).tap()
}

test('a story cannot be started in a world that has no main characters yet', async ({ page, service }) => {
  await openDrawer(page, service, 4)
  await expect(page.getByText('该世界还尚未添加主角色（原住民），请在拥有原住民后开始故事创建')).toBeVisible()
})

test('if more than ten characters are chosen for a story, the user selects which of them take part in the AI meeting', async ({
  page,
  service,
}) => {
  await openDrawer(page, service)
  await chooseCast(page, 11)
  const size = page.getByText('已选 11 个出场角色，超出 10 人上限，请先减少')
  await expect(size).toBeVisible()
  await button(page, '下一步').tap()
  // Further taps on 取消 must not choose the character under the dialog.
  await button(page, '取消').click({ clickCount: 4 })
  await expect(size).toBeVisible()
  await button(page, '下一步').tap()
  await button(page, '确定').tap()

  await expect(page.getByText('选择参会角色')).toBeVisible()
  await expect(button(page, '开始会议')).toBeDisabled()
  const cast = page.getByRole('dialog').getByRole('listitem').getByRole('button')
  await cast.first().tap()
  await expect(page.getByText('主角必须参会，不能取消选择')).toBeVisible()
})

test('a late reply to an earlier search for characters is ignored, and the chosen characters are still there after a restart', async ({
  page,
  service,
}) => {
  await openDrawer(page, service)
  await chooseCast(page, 2)
  const characters = page.getByRole('dialog').getByRole('listitem').getByRole('button')
  const list = { file: 'worldview.php', action: 'get_story_characters' }
  await service.setNextReply({ ...list, held: true })
  const late = page.waitForResponse((response) =>
    response.url().includes('source=co_create&page=1&per_page=20&keyword=&'),
  )
  await page.getByRole('tab', { name: '共创角色' }).tap()
  await expect.poll(() => service.requests(list.file, list.action)).toHaveLength(2)
  await page.getByPlaceholder('搜索角色名').fill('沈意')
  await expect(characters.filter({ hasText: '沈意' })).toBeVisible()
  await service.release()
  await (await late).finished()
  await expect(characters.filter({ hasText: '苏晴' })).toHaveCount(1)

  // The choice must be stored even if the app is closed right after this tap.
  await characters.filter({ hasText: '沈意' }).first().tap()
  await expect(page.getByText('参会角色 3 人')).toBeVisible()
  await page.goBack()
  await expect(page.getByRole('dialog')).toBeHidden()
  await page.reload()
  await button(page, '添加故事').first().tap()
  await button(page, '下一步').tap()
  await expect(page.getByText('参会角色 3 人（需 2-10 人）')).toBeVisible()
})

test('an AI meeting of characters that was still starting when the user left is found again, not started twice', async ({
  page,
  service,
}) => {
  await openDrawer(page, service)
  await chooseCast(page, 2)
  const start = { file: 'worldview.php', action: 'start_character_meeting' }
  await service.setNextReply({ ...start, held: true })
  await button(page, '下一步').tap()
  await button(page, '确定').tap()
  await button(page, '确认生成').tap()
  await expect.poll(() => service.requests(start.file, start.action)).toHaveLength(1)
  await page.goBack()
  await expect(page.getByRole('dialog', { name: '创建故事' })).toBeHidden()

  const search = { file: 'worldview.php', action: 'get_latest_meeting_task' }
  await service.setNextReply({ ...search, body: { code: 500 }, times: 2 })
  await button(page, '添加故事').first().tap()
  await expect(button(page, '正在查找上次的会议…')).toBeDisabled()
  await service.release()
  await button(page, '下一步').tap()
  await expect(page.getByText('暂时无法查询上次的角色会议')).toBeVisible()
  await button(page, '下一步').tap()
  await expect(page.getByText('角色会议正在进行中…')).toBeVisible()
})

test('a character chosen for a story stays chosen if it moves to another page of the character list while this list is loading', async ({
  page,
  service,
}) => {
  const characters = await service.get('ocCharacters')
  const shared = Object.values<any>(characters).filter((row) => row.publish_type === 'co_create')
  const more = Array.from({ length: 65 - shared.length }, (_, index) => 1001 + index)
  const added = Object.fromEntries(more.map((id) => [id, { ...shared[0], id, name: `路人${id}` }]))
  await service.set('ocCharacters', { ...characters, ...added })
  // This character is the first one on the third page of the list. Later the test deletes a character on an earlier
  // page, so this character moves to the second page.
  const name = `路人${1001 + 40 - shared.length}`
  await openDrawer(page, service)
  await button(page, '下一步').tap()
  await page.getByRole('tab', { name: '共创角色' }).tap()
  await page.getByPlaceholder('搜索角色名').fill(name)
  await page.getByRole('dialog').getByRole('listitem').filter({ hasText: name }).getByRole('button').tap()

  const list = { file: 'worldview.php', action: 'get_story_characters' }
  const before = (await service.requests(list.file, list.action)).length
  for (const held of [false, false, true]) await service.setNextReply({ ...list, held, delay: 1 })
  await page.getByPlaceholder('搜索角色名').fill('')
  await expect.poll(() => service.requests(list.file, list.action)).toHaveLength(before + 3)
  await service.set('ocCharacters.1001', undefined)
  await service.release()
  await expect.poll(() => service.requests(list.file, list.action)).toHaveLength(before + 5)
  await expect(page.getByText('参会角色 1 人')).toBeVisible()
})
