import type { Page } from '@playwright/test'
import { picture } from '../service/core/pictures'
import { eraDimensions } from '../service/worlds/seed/catalogues'
import { newPlan, type WorldPlan } from '../src/pages/co-create-worldview/plan'
import { expect, signIn, type Service } from './scene'

const button = (page: Page, name: string) => page.getByRole('button', { name })
const draft = 1001

/** Opens the wizard for a new world, chooses an era and goes on to the rules. */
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

/** Chooses a world without powers and levels, and goes on to the step with the continents. */
export async function openGeography(page: Page, service: Service) {
  await openRules(page, service)
  await button(page, '无特殊力量').tap()
  await button(page, '无等级体系').tap()
  await button(page, '关闭').last().tap()
  await button(page, '下一步：规划地理').tap()
}

/** Adds a continent to the canvas. This opens the dialog for its name. */
export const addContinent = (page: Page, template: string) =>
  page.getByRole('group', { name: '添加新大陆' }).getByRole('button', { name: template }).tap()

/**
 * Opens the wizard as if the app had been closed after the world was saved as a draft. `fields` are added to the
 * stored plan.
 */
async function openDraft(page: Page, service: Service, fields: Partial<WorldPlan>) {
  await service.set(`worldDrafts.${draft}`, {
    id: draft,
    user_id: 1,
    fields: {},
    continents: [],
    rules: [],
  })
  const plan = { ...newPlan(), draftWorldId: draft, ...fields }
  for (const { dim_key, options } of eraDimensions) plan.config.era[dim_key] = options[0].option_key
  await signIn(page, service)
  await page.addInitScript((kept) => {
    if (!sessionStorage.getItem('has-world')) localStorage.setItem('world_plan:1:', kept)
    sessionStorage.setItem('has-world', 'yes')
  }, JSON.stringify(plan))
  await page.goto('/co-create/worldview/create')
}

/** Opens the wizard at the step in which the user chooses a map style. */
export async function openMapStyles(page: Page, service: Service) {
  await openDraft(page, service, { currentStep: 3 })
  await button(page, '古风水墨').waitFor()
}

/** Opens the last step of the wizard. The world has a map and a name. */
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

/**
 * Opens the editor of the archive, the texts that describe a world, such as its rules and its geography. The world
 * already has a map, and AI has finished the archive.
 */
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
