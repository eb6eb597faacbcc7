import type { Page } from '@playwright/test'
import { picture } from '../service/core/pictures'
import { eraDimensions } from '../service/worlds/seed/catalogues'
import { newPlan, type WorldPlan } from '../src/pages/co-create-worldview/plan'
import { expect, signIn, type Service } from './scene'

const button = (page: Page, name: string) => page.getByRole('button', { name })
const draft = 1001

/** A world with its era, at the step that asks for its rules. */
export async function openRules(page: Page, service: Service) {
  await signIn(page, service)
  await page.goto('/co-create/worldview/create')
  const next = button(page, '下一步：定义规则')
  await expect(next).toBeDisabled()
  await expect(page.getByRole('group')).toHaveCount(10)
  for (const dimension of await page.getByRole('group').all())
    await dimension.getByRole('button').first().tap()
  await next.tap()
  await expect(page.getByText('这个世界有无特殊力量')).toBeVisible()
}

/** Without special powers, at the step that lays out its continents. */
export async function openGeography(page: Page, service: Service) {
  await openRules(page, service)
  await button(page, '无特殊力量').tap()
  await button(page, '无等级体系').tap()
  await button(page, '关闭').last().tap()
  await button(page, '下一步：规划地理').tap()
}

/** Puts a continent on the canvas; its dialog is open then. */
export const addContinent = (page: Page, template: string) =>
  page.getByRole('group', { name: '添加新大陆' }).getByRole('button', { name: template }).tap()

/** A world with its era, which was a draft on the service when the app was closed. `more` tells how far it was. */
async function openDraft(page: Page, service: Service, more: Partial<WorldPlan>) {
  await service.set(`worldDrafts.${draft}`, {
    id: draft,
    user_id: 1,
    fields: {},
    continents: [],
    rules: [],
  })
  const plan = { ...newPlan(), draftWorldId: draft, ...more }
  for (const { dim_key, options } of eraDimensions) plan.config.era[dim_key] = options[0].option_key
  await signIn(page, service)
  await page.addInitScript((kept) => {
    if (!sessionStorage.getItem('has-world')) localStorage.setItem('world_plan:1:', kept)
    sessionStorage.setItem('has-world', 'yes')
  }, JSON.stringify(plan))
  await page.goto('/co-create/worldview/create')
}

/** At the choice of a style for its map. */
export async function openMapStyles(page: Page, service: Service) {
  await openDraft(page, service, { currentStep: 3 })
  await button(page, '古风水墨').waitFor()
}

/** The same world with its map, which is drawn at once, and a name. */
export async function openConfirmation(page: Page, service: Service) {
  await openMapStyles(page, service)
  await service.set('imageTaskPolls', 0)
  await button(page, '古风水墨').tap()
  await button(page, '生成地图').tap()
  await button(page, '确认生成').tap()
  await page.getByRole('textbox', { name: '给你的世界起个名字' }).fill('听潮洲')
}

const archive = {
  worldName: '听潮洲',
  overview: '潮水每隔七年退去一次，露出一条通往旧都的石阶。',
  rules: '借走一分力量，就要留下一段记忆作押。',
  geography: '潮线以内是良田与渡口，潮线以外归于雾。',
  era: '王朝将尽，灯还亮着。',
}

/** With its map and its archive, which its author was editing. */
export async function openArchive(page: Page, service: Service) {
  await openDraft(page, service, {
    currentStep: 4,
    config: { ...newPlan().config, map_style: 1 },
    resultPhase: 'text_done',
    creationResult: {
      worldview_id: draft,
      description: archive.overview,
      map_url: picture(1365, 1024, String(draft), 'map'),
    },
    worldName: archive.worldName,
    archive,
  })
  await page.getByText('编辑世界观档案').waitFor()
}
