import type { Page } from '@playwright/test'
import { button } from './creation'
import { openRelationsOf, placesOfHeroes } from './graph'
import { expect, signIn, test } from './scene'

async function addRelation(page: Page, name: string, relationship: string) {
  await button(page, '+ 添加关系').tap()
  await page.getByText('请选择角色').tap()
  await page.getByRole('radio', { name }).tap()
  await page.getByPlaceholder('如：父子、恋人、师徒').fill(relationship)
  await button(page, '添加关系').tap()
}

test('the relations of a short story are changed in one go, and wait for a service that refuses them', async ({
  page,
  service,
}) => {
  test.slow()
  const name = '<img src=x onerror=alert(1)>'
  await service.set('characters.8.name', name)
  const relation = { novel_id: 3, relationship: '师徒', description: '', directional: 1 }
  await service.set('relations', {
    1: { ...relation, id: 1, from: '8', to: '9' },
    2: { ...relation, id: 2, from: 8, to: 404, relationship: '走失', directional: '0' },
  })
  await signIn(page, service)
  await page.goto('/#/pages/short-story/short-story?id=3')
  await button(page, '查看信息').tap()
  await page.getByRole('tab', { name: '角色', exact: true }).tap()
  await page.getByRole('tab', { name: '关系网' }).tap()

  await openRelationsOf(page, name)
  const editor = page.getByRole('dialog', { name: '编辑关系' })
  const rows = editor.getByRole('article')
  await expect(rows).toHaveCount(2)
  await expect(rows.first()).toContainText(`${name} → 船长: 师徒`)
  await addRelation(page, '第八位乘客', '旧识')
  await expect(page.getByText('关系添加成功')).toBeVisible()
  await button(page, '取消').tap()
  await expect(editor).toBeHidden()

  const [place] = await placesOfHeroes(page)
  await page.mouse.move(place!.x - 1, place!.y + 8)
  await page.mouse.move(place!.x, place!.y + 8)
  await expect(page.locator('.vis-tooltip')).toContainText(name)

  await openRelationsOf(page, name)
  await expect(rows).toHaveCount(3)
  await addRelation(page, '船长', '父女')
  await expect(page.getByText('该关系已存在')).toBeVisible()
  await rows.nth(1).getByRole('button', { name: '删除' }).tap()
  await expect(page.getByText('关系已删除')).toBeVisible()
  await rows.first().getByPlaceholder('关系描述').fill('她的第一个绳结是他教的。')
  expect(await service.requests('character.php', 'save_relationships')).toHaveLength(0)

  const refusal = { code: 500, msg: '关系描述未通过审核' }
  await service.next({ file: 'character.php', action: 'save_relationships', body: refusal })
  await button(page, '保存所有修改').tap()
  await expect(page.getByText(refusal.msg)).toBeVisible()
  await expect(rows.first().getByPlaceholder('关系描述')).toHaveValue('她的第一个绳结是他教的。')
  await button(page, '保存所有修改').tap()
  await expect(page.getByText('保存成功')).toBeVisible()
  await expect(editor).toBeHidden()
  const sent = (await service.requests('character.php', 'save_relationships')).at(-1)!.body
  const kept = { type: 'other', description: '' }
  expect(sent).toEqual({
    novel_id: '3',
    clear_all: true,
    relationships: [
      {
        ...kept,
        from_id: '8',
        to_id: '9',
        relation: '师徒',
        description: '她的第一个绳结是他教的。',
        directional: true,
      },
      { ...kept, from_id: 8, to_id: 10, relation: '旧识', directional: false },
    ],
  })
})
