import type { Page } from '@playwright/test'
import { logIn } from './log-in'
import { button, expireLogin, expect, signIn, test, type Service } from './scene'

const file = 'sign_center.php'
const retry = (page: Page) => button(page, '加载失败，点击重试')
const statusChecks = async (service: Service) => (await service.requests(file, 'sync_sign_status')).length

async function open(page: Page, service: Service, local_status = 0) {
  await signIn(page, service)
  await service.set('signings.1.local_status', local_status)
  await page.goto('/#/pages/sign-center/sign-center')
}

async function fillForm(page: Page, idCard: string) {
  for (const [name, text] of [
    ['真实姓名', '沈听澜'],
    ['身份证号', idCard],
    ['银行卡号', '6222-0200-0000-0187'],
  ])
    await page.getByLabel(name).fill(text)
  await page.getByRole('checkbox').check()
}

test('a refused application for a contract shows the reason, and an application whose reply was lost is found again', async ({
  page,
  service,
}) => {
  await open(page, service)
  const apply = { file, action: 'apply_sign' }
  for (const status of [200, 400]) {
    await service.setNextReply({ ...apply, status, body: { code: 400, msg: `本月名额已满${status}` } })
    await button(page, '提交签约申请').click()
    await expect(page.getByText(`本月名额已满${status}`)).toBeVisible()
    expect(await page.getByText('申请已提交').count()).toBe(0)
  }
  // The service receives the application for a contract, but its reply is lost, and then the status cannot be loaded.
  // The retry button loads only the status, so the application is not sent twice.
  await service.setNextReply({ ...apply, lose: true, status: 502, body: '<html>' })
  await service.setNextReply({ file, action: 'get_my_sign_status', drop: true })
  await button(page, '提交签约申请').click()
  await expect(page.getByText('暂时无法确认结果')).toBeVisible()
  await retry(page).click()
  await expect(page.getByRole('heading', { name: '签约申请审核中' })).toBeVisible()

  await service.set('signings.1.local_status', 8)
  await button(page, '刷新').click()
  await service.setNextReply({ ...apply, lose: true })
  await button(page, '重新申请签约').click()
  await expect(page.getByText('申请已提交')).toBeVisible()
  await expect(button(page, '资质审核中，请耐心等待')).toBeVisible()
  expect(await service.requests(file, 'apply_sign')).toHaveLength(4)
})

test('an author verifies their identity and signs the contract', async ({ page, context, service }) => {
  await page.clock.install()
  await open(page, service, 1)
  await button(page, '立即实名认证').click()
  await button(page, '提交核验').click()
  await expect(page.getByText('请输入真实姓名')).toBeVisible()
  expect(await service.requests('realname_verify.php', 'submit_bank4')).toHaveLength(0)
  await fillForm(page, '110101199003070011')
  await expect(page.getByLabel('银行卡号')).toHaveValue('6222 0200 0000 0187')
  await button(page, '提交核验').click()
  await expect(page.getByText('身份证号与银行卡持卡人不一致')).toBeVisible()
  await expect(page.getByText('核验失败 1 次')).toBeAttached()
  await page.getByLabel('身份证号').fill('1101 0119 9003 0700 1x')
  await button(page, '提交核验').click()
  await expect(page.getByText('实名核验通过', { exact: true })).toBeVisible()
  const [, sent] = await service.requests('realname_verify.php', 'submit_bank4')
  expect(sent.body).toMatchObject({ id_card: '11010119900307001X', bank_card: '6222020000000187', agree: 1 })

  const opened: string[] = []
  context.on('page', (tab) => opened.push(tab.url()))
  await button(page, '立即签署电子合同').dblclick()
  await expect(page.getByText('请在签署页用银行预留手机号 138****0000 登录')).toBeVisible()
  await expect.poll(() => opened).toEqual([expect.stringContaining('/__service/signing')])
  await expect(button(page, '立即签署电子合同')).toBeEnabled()
  // A slow status check does not block the page with a loading message.
  await service.setNextReply({ file, action: 'sync_sign_status', held: true })
  for (const count of [1, 2, 3]) {
    await page.clock.runFor(6000)
    await expect.poll(() => statusChecks(service)).toBe(count)
    expect(await page.getByText('处理中，请稍候...').count()).toBe(0)
    await service.release()
  }
  await expect(page.getByText('签约完成，恭喜您成为签约作者')).toBeVisible()
  await expect(page.getByRole('heading', { name: '您已是签约作者' })).toBeVisible()
  await page.clock.runFor(30_000)
  expect(await statusChecks(service)).toBe(3)
})

test('unsafe signing links are not opened, and the status checks stop when the user leaves the page', async ({
  page,
  context,
  service,
}) => {
  await page.clock.install()
  await open(page, service, 4)
  const opened: string[] = []
  context.on('page', (tab) => opened.push(tab.url()))
  for (const url of ['http://sign.example.com/1', 'javascript:alert(1)', '']) {
    await service.setNextReply({ file, action: 'get_sign_link', body: { code: 200, data: { url } } })
    await button(page, '立即签署').click()
    await expect(page.getByText('未获取到签署链接')).toBeVisible()
    await page.clock.runFor(4000)
  }
  expect(opened).toHaveLength(0)
  await button(page, '立即签署').click()
  await expect.poll(() => opened).toHaveLength(1)
  await expect(button(page, '立即签署')).toBeEnabled()
  await page.clock.runFor(6000)
  await expect.poll(() => statusChecks(service)).toBe(1)
  await page.getByRole('button', { name: '返回' }).click()
  await expect(button(page, '立即签署')).toHaveCount(0)
  await page.clock.runFor(30_000)
  expect(await statusChecks(service)).toBe(1)
})

test('an identity check that has failed keeps the typed numbers, and one that has passed deletes them', async ({
  page,
  service,
}) => {
  const check = { file: 'realname_verify.php', action: 'submit_bank4' }
  const state = { file: 'realname_verify.php', action: 'get_verify_status' }
  await service.setNextReply({
    ...state,
    body: { code: 0, msg: '待核验', verify_status: 0, can_submit: true },
  })
  await open(page, service, 1)
  await button(page, '立即实名认证').click()
  await fillForm(page, '11010119900307001X')
  for (const [body, message] of [
    [{ code: 400, msg: '核验通道繁忙' }, '核验通道繁忙'],
    [{ code: 200, data: { verify_status: 3 } }, '核验失败'],
    [
      { code: 0, msg: '操作成功', data: { verify_status: 3, verify_status_text: '银行预留信息不符' } },
      '银行预留信息不符',
    ],
  ] as const) {
    await service.setNextReply({ ...check, body })
    await button(page, '提交核验').click()
    await expect(page.getByText(message, { exact: true })).toBeVisible()
    await expect(page.getByLabel('身份证号')).toHaveValue('11010119900307001X')
  }
  const pending = { code: 200, data: { verify_status: 1, verify_status_text: '银行处理中' } }
  await service.setNextReply({ ...check, body: pending })
  await service.setNextReply({ ...state, body: pending })
  await button(page, '提交核验').click()
  await expect(page.getByText('银行处理中')).toHaveCount(2)
  await expect(page.getByRole('dialog', { name: '实名核验' })).toBeHidden()

  await button(page, '立即实名核验').click()
  await service.setNextReply({ ...check, lose: true })
  await button(page, '提交核验').click()
  await expect(page.getByText('实名核验通过', { exact: true })).toBeVisible()
  await expect(page.getByLabel('身份证号')).toHaveValue('')
  await expect(page.getByLabel('银行卡号')).toHaveValue('')
  expect(await page.evaluate(() => JSON.stringify(localStorage))).not.toContain('11010119900307001X')
})

test('a digit that is typed into a complete number of the identity form does not push out the last digit', async ({
  page,
  service,
}) => {
  await open(page, service, 1)
  await button(page, '立即实名认证').click()
  for (const [name, number, corrected] of [
    ['身份证号', '11010119900307001X', '19010119900307001X'],
    ['银行卡号', '6222 0200 0000 0187 654', '6922 0200 0000 0187 654'],
    ['银行预留手机号', '13800001234', '19800001234'],
  ] as const) {
    const field = page.getByLabel(name)
    await field.fill(number)
    await field.evaluate((input: HTMLInputElement) => input.setSelectionRange(1, 1))
    await page.keyboard.type('9')
    await expect(field).toHaveValue(number)
    await page.keyboard.press('Delete')
    await page.keyboard.type('9')
    await expect(field).toHaveValue(corrected)
  }
})

test('the state of a contract can be loaded again after a failure, and contracts stay visible after a failed refresh', async ({
  page,
  service,
}) => {
  await service.setNextReply({ file, action: 'get_my_sign_status', body: { code: 500, msg: '服务繁忙' } })
  await open(page, service, 6)
  await retry(page).click()
  await expect(button(page, '已完成签约')).toBeVisible()
  await expect(button(page, '查看合同')).toBeVisible()
  await service.setNextReply({ file, action: 'list_my_contracts', status: 502 })
  const asked = page.waitForResponse(/list_my_contracts/)
  await button(page, '刷新').click()
  await asked
  await service.setNextReply({ file, action: 'get_contract_download', body: { code: 200, data: {} } })
  await button(page, '查看合同').click()
  await expect(page.getByText('暂未获取到合同文件')).toBeVisible()
})

test('a user whose login has expired sees the state of the contract after logging in again', async ({
  page,
  service,
}) => {
  await signIn(page, service)
  await page.goto('/#/pages/sign-center/sign-center')
  await expect(button(page, '已完成签约')).toBeVisible()
  await expireLogin(page, service)
  await page.reload()
  await logIn(page)
  await expect(button(page, '已完成签约')).toBeVisible()
})

test('a guest can read about contracts, and an author without a work sees why they cannot apply', async ({
  page,
}) => {
  await page.goto('/#/pages/sign-center/sign-center')
  await page.getByText('可以解约吗？').click()
  await expect(page.getByText('合同期内双方协商一致即可解约')).toBeVisible()
  await expect(page.getByText('实名与收款').first()).toBeVisible()
  await expect(page.getByText('签约进度')).toHaveCount(0)
  await expect(button(page, '登录后签约')).toBeVisible()
  await button(page, '登录后签约').click()
  await logIn(page, '13900000000')
  await expect(page.getByRole('navigation', { name: '主导航' }).first()).toBeVisible()
  await page.goto('/#/pages/sign-center/sign-center')
  await expect(button(page, '暂不符合签约条件')).toBeVisible()
  await expect(page.getByText('您还没有通过平台审核的漫画作品')).toBeVisible()
})
