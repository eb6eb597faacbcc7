import type { Page } from '@playwright/test'
import { openRelations } from './graph'
import { button, expect, numeric, signIn, tap, test, type Service } from './scene'

const person = (id: number, name: string | null) => ({
  id,
  novel_id: 1,
  name,
  type: 'protagonist',
  identity: '',
  exit_chapter: null,
})
const names = (page: Page) => page.locator('article b')

async function openCast(page: Page, service: Service, people: ReturnType<typeof person>[]) {
  await signIn(page, service)
  await service.set('relations', {})
  await service.set('characters', Object.fromEntries(people.map((one) => [one.id, one])))
  await page.goto('/#/pages/novel-detail/novel-detail?id=1&tab=characters')
}

test('a character that only exists in an old outline is listed last, and a double tap on 保存 creates it once', async ({
  page,
  service,
}) => {
  await service.set('novels.1.outline', '主角：\n林远，少年剑客\n苏晴，医女')
  await openCast(page, service, [person(1, '林远'), person(2, null)])
  await expect(names(page)).toHaveText(['林远', '未命名', '苏晴'])
  await tap(page, '删除苏晴', '确定')
  await expect(page.getByText('该角色是从大纲自动生成的，尚未保存到数据库，无法删除。')).toBeVisible()

  await page.getByRole('button', { name: /^苏晴/ }).tap()
  await page.getByPlaceholder('如：剑修、商人、王爷').fill('医女')
  await service.setNextReply({ file: 'character.php', action: 'create', held: true })
  await button(page, '保存').dblclick()
  await service.release()
  await expect(page.getByText('创建成功')).toBeVisible()
  await expect(names(page)).toHaveText(['林远', '未命名', '苏晴'])
  expect(await service.requests('character.php', 'create')).toHaveLength(1)
  await page.getByRole('button', { name: /^苏晴/ }).tap()
  await expect(page.getByText('编辑角色')).toBeVisible()
})

test('two characters with the same name are both created, although the replies contain no id', async ({
  page,
  service,
}) => {
  await openCast(page, service, [])
  for (const cast of [['阿青'], ['阿青', '阿青']]) {
    const body = { code: 200 }
    await service.setNextReply({ file: 'character.php', action: 'create', lose: true, status: 200, body })
    await tap(page, '+ 新增主角')
    await page.getByPlaceholder('请输入角色名称').fill('阿青')
    await tap(page, '保存')
    await expect(names(page)).toHaveText(cast)
  }
})

test('unsaved relations between characters survive a reload of the page, and are then saved together', async ({
  page,
  service,
}) => {
  // The graph is laid out three times, which takes a while.
  test.slow()
  await openCast(page, service, [person(1, '林远'), person(2, '苏晴')])
  await page.getByRole('tab', { name: '关系网' }).tap()
  await openRelations(page, '林远的关系')
  const add = async () => {
    await tap(page, '+ 添加关系')
    await page.getByText('请选择角色').tap()
    await page.getByRole('radio', { name: '苏晴' }).tap()
    await page.getByPlaceholder('如：父子、恋人、师徒').fill('师徒')
    await tap(page, '添加关系')
  }
  await add()
  await expect(page.getByText('成功添加关系：林远 - 师徒 - 苏晴')).toBeVisible()
  await tap(page, '确定')
  await add()
  await expect(page.getByText('与该角色已存在关系，请勿重复添加')).toBeVisible()
  await tap(page, '确定')

  await page.reload()
  await page.getByRole('tab', { name: '关系网' }).tap()
  await expect(page.getByText('关系有未保存的修改')).toBeVisible()
  await service.setNextReply({
    file: 'character.php',
    action: 'save_relationships',
    body: { code: 500, msg: '服务繁忙' },
  })
  await tap(page, '保存')
  await expect(page.getByText('服务繁忙')).toBeVisible()
  await tap(page, '保存')
  await expect(page.getByText('保存成功')).toBeVisible()
  await expect(page.getByText('关系有未保存的修改')).toBeHidden()
  const sent = (await service.requests('character.php', 'save_relationships')).at(-1)!.body
  expect(sent).toEqual({
    novel_id: '1',
    clear_all: true,
    relationships: [
      { from_id: numeric(1), to_id: 2, relation: '师徒', description: '', type: 'other', directional: false },
    ],
  })
})

test('the graph of relations between characters can be loaded again after a failure', async ({
  page,
  service,
}) => {
  await openCast(page, service, [person(1, '林远')])
  await service.setNextReply({ file: 'character.php', action: 'get_relationship_network', drop: true })
  await page.getByRole('tab', { name: '关系网' }).tap()
  await tap(page, '重新加载')
  await expect(page.locator('.graph canvas')).toBeVisible()
})
