import type { Page } from '@playwright/test'
import { answerDialog, goToIdea, idea, openDrawer } from './creation'
import { fillLogin, logIn } from './log-in'
import { expireLogin, expect, signIn, test } from './scene'
import { slide } from './slide'

const loginButton = (page: Page) => page.getByRole('button', { name: '登录', exact: true })

async function closeAlert(page: Page, text: string) {
  await expect(page.getByRole('dialog').getByText(text)).toBeVisible()
  await page.getByRole('button', { name: '我知道了' }).click()
}

for (const finger of [false, true])
  test(`a user with a ${finger ? 'touch screen' : 'mouse'} is told which part of the login form is still missing, and can then log in`, async ({
    page,
  }) => {
    await page.addInitScript(() => localStorage.setItem('inspiration', '"of somebody else"'))
    await page.goto('/#/pages/login/login')
    const press = () => (finger ? loginButton(page).tap() : loginButton(page).click())

    await press()
    await closeAlert(page, '请填写用户名和密码')
    await fillLogin(page)
    await press()
    await closeAlert(page, '请完成滑动验证')

    await slide(page, 0.59, finger)
    await expect(page.getByText('向右滑动完成验证')).toBeVisible()
    await slide(page, 0.6, finger)
    await expect(page.getByText('验证成功')).toBeVisible()
    await press()
    await closeAlert(page, '请阅读并同意用户隐私协议')

    await page.getByRole('checkbox').check()
    await press()
    await expect(page.getByText('登录成功')).toBeVisible()
    await expect(page).toHaveURL(/#\/pages\/index\/index$/)
    expect(await page.evaluate(() => localStorage.getItem('inspiration'))).not.toBe('"of somebody else"')
  })

test('a blind user passes the slide check by pressing the knob, which their screen reader cannot move', async ({
  page,
}) => {
  await page.goto('/#/pages/login/login')
  const knob = page.getByRole('slider', { name: '滑动验证' })
  // A finger or a mouse has to drag it.
  await knob.click()
  await expect(page.getByText('向右滑动完成验证')).toBeVisible()
  await knob.dispatchEvent('click')
  await expect(page.getByText('验证成功')).toBeVisible()
})

test('guests who open the creation centre get the login page, and Back opens the home tab', async ({
  page,
}) => {
  await page.goto('/')
  await page.getByText('创作中心', { exact: true }).click()
  await expect(page.getByText('请先登录')).toBeVisible()
  await expect(page.getByText('欢迎回来')).toBeVisible()
  await page.getByRole('button', { name: '返回' }).click()
  await expect(page).toHaveURL(/#\/pages\/index\/index$/)
})

test('a user can log in with a phone number that was copied from the contacts', async ({ page }) => {
  await page.goto('/#/pages/login/login')
  await logIn(page, '\u202a+86 138 0000 0000\u202c')
  await expect(page.getByText('登录成功')).toBeVisible()
})

test('a failed login shows the reason and keeps the typed text', async ({ page, service }) => {
  const lost =
    '网络中断，请重试，若您是生成正文，已为您转为后台生成，可在正文历史中查看，多次失败请联系运营老师。'
  const answers = [
    [{ drop: true }, lost],
    [{ status: 502, body: '<html>Bad Gateway</html>' }, '登录失败，请稍后重试'],
    [{ status: 500 }, '登录失败，请稍后重试'],
    [{ body: '{"code": 2' }, '登录失败'],
    [{ body: { code: 200, msg: '账号已停用' } }, '账号已停用'],
    [{ status: 401, body: { code: 401, msg: '密码不正确' } }, '密码不正确'],
  ] as const
  await page.goto('/#/pages/login/login')
  await service.setNextReply({ file: 'index.php', action: 'login', ...answers[0][0] })
  await logIn(page)
  await closeAlert(page, answers[0][1])
  for (const [answer, text] of answers.slice(1)) {
    await service.setNextReply({ file: 'index.php', action: 'login', ...answer })
    await loginButton(page).click()
    await closeAlert(page, text)
  }
  await expect(page.getByPlaceholder('请输入密码')).toHaveValue('quillmere')
  await loginButton(page).click()
  await expect(page.getByText('登录成功')).toBeVisible()
})

test('on a full device, cached data is deleted so that the user can log in again', async ({
  page,
  service,
}) => {
  await signIn(page, service)
  await page.goto('/articles/activity')
  await expect(page.getByRole('button', { name: '加载更多' })).toBeVisible()
  await expireLogin(page, service)
  await page.goto('/#/pages/chapter-read/chapter-read?chapterId=24')
  await expect(page.getByText('欢迎回来')).toBeVisible()
  await page.evaluate(() => {
    const taken = ['filler', ...Object.entries(localStorage).flat()].join('').length
    localStorage.filler = '满'.repeat(5 * 2 ** 20 - taken)
  })
  await logIn(page)
  await expect(page.getByText('登录成功')).toBeVisible()
})

test('a guest who has to log in to send a comment does not lose its text', async ({ page }) => {
  await page.goto('/#/pages/character-detail/character-detail?id=1')
  await page.getByRole('button', { name: '评论' }).first().click()
  const comment = page.getByPlaceholder('写下你的评论...')
  await comment.fill('这盏灯我也见过。')
  await page.getByRole('button', { name: '发送', exact: true }).click()
  await page.getByRole('button', { name: '确定', exact: true }).click()
  await logIn(page)
  await expect(comment).toHaveValue('这盏灯我也见过。')
  await page.getByRole('button', { name: '发送', exact: true }).click()
  await expect(comment).toHaveValue('')
  await expect(page.getByText('这盏灯我也见过。')).toBeVisible()
})

test('after an expired login, only the same user returns to the page that was open', async ({
  page,
  service,
}) => {
  await signIn(page, service)
  const field = page.getByPlaceholder('手机号', { exact: true })
  const loseLogin = async () => {
    await page.goto('/#/pages/register/register')
    await field.fill('13712345678')
    await service.setNextReply({
      file: 'index.php',
      action: 'send_sms_code',
      status: 401,
      body: { msg: '登录已过期' },
    })
    await page.getByText('发送验证码').click()
    await closeAlert(page, '登录已过期')
    await expect(page.getByText('欢迎回来')).toBeVisible()
  }

  await loseLogin()
  await logIn(page, '13800000000')
  await expect(page).toHaveURL(/register$/)
  await expect(field).toHaveValue('13712345678')

  await page.reload()
  await loseLogin()
  await logIn(page, '13900000000')
  await expect(page).toHaveURL(/#\/pages\/index\/index$/)
  await expect(field).toHaveCount(0)
})

test('when the login expires in the creation centre, the works and the unread count are hidden until the same user returns', async ({
  page,
  service,
}) => {
  await signIn(page, service)
  await page.goto('/#/pages/novels/novels')
  const badge = page.getByRole('button', { name: /^\d+ ?我的$/ })
  await expect(badge).toBeVisible()
  await page.getByRole('button', { name: '编辑' }).tap()
  const picked = page.getByRole('dialog').locator('[aria-pressed=true]')
  await expect(picked).toHaveCount(5)
  await picked.first().tap()
  await expireLogin(page, service)
  await page.getByRole('button', { name: '保存' }).tap()
  await expect(page.getByText('登录已过期，请重新登录')).toBeVisible()

  await page.getByRole('button', { name: '返回' }).tap()
  await expect(page.getByText('您还未登录')).toBeVisible()
  await expect(page.getByRole('heading', { name: '长夜渡' })).toBeHidden()
  await expect(badge).toBeHidden()

  await page.getByRole('button', { name: '立即登录' }).tap()
  await logIn(page)
  await expect(picked).toHaveCount(4)
  await page.getByRole('button', { name: '取消' }).tap()
  await expect(page.getByRole('heading', { name: '长夜渡' })).toBeVisible()
  await expect(badge).toBeVisible()
})

for (const [place, after] of [
  ['我的', '首页'],
  ['会员', '您还未登录'],
] as const)
  test(`a user who opens the tab ${place} with an expired login and does not log in again is asked only once`, async ({
    page,
    service,
  }) => {
    await signIn(page, service)
    for (const file of ['index.php', 'sign_in_7day.php'])
      await service.setNextReply({
        file,
        action: file === 'index.php' ? 'get_user_info' : 'get_status',
        status: 401,
      })
    await page.goto('/')
    await page.getByRole('navigation', { name: '主导航' }).getByText(place).click()
    await expect(page.getByText('登录已过期，请重新登录')).toBeVisible()
    await page.getByRole('button', { name: '返回' }).click()
    await expect(page.getByText(after, { exact: true }).first()).toBeVisible()
    await page.waitForLoadState('networkidle')
    await expect(page.getByText('欢迎回来')).toBeHidden()
  })

test('if the login has expired when AI should generate a template, the user can log in and finds the typed idea again', async ({
  page,
  service,
}) => {
  await signIn(page, service)
  await openDrawer(page)
  await goToIdea(page)
  await page.getByRole('textbox', { name: '创作思路' }).fill(idea)
  await expireLogin(page, service)
  await page.getByRole('button', { name: '确认并生成模板' }).click()
  await answerDialog(page, '确认创建')
  await expect(page.getByText('欢迎回来')).toBeVisible()

  await logIn(page)
  await page.getByRole('button', { name: '上一步' }).click()
  await expect(page.getByRole('textbox', { name: '创作思路' })).toHaveValue(idea)
})
