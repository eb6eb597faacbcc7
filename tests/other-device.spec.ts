import { expect, signIn, tap, test } from './scene'

const onTablet = '在平板上写的。'
const onPhone = '在手机上写的。'

const forms: [string, string, string, string, string, string][] = [
  [
    'the details of a short story',
    'short-story/short-story?id=3',
    '查看信息',
    '请输入笔名',
    '保存修改',
    'novels.3.title',
  ],
  [
    'the outline of a chapter',
    'chapter-read/chapter-read?chapterId=24',
    '修改章纲',
    '请输入章节大纲',
    '确认保存',
    'chapters.24.chapter_title',
  ],
  [
    'an entry of the private library',
    'private-library/private-library',
    '编辑',
    '例如：扮猪吃老虎',
    '保存',
    'libraryItems.1.content',
  ],
]
for (const [what, address, opener, field, save, changed] of forms)
  test(`saving ${what} keeps what the user has changed on another device while the page was open`, async ({
    page,
    service,
  }) => {
    await signIn(page, service)
    await page.goto(`/#/pages/${address}`)
    const open = page.getByRole('button', { name: opener, exact: true }).first()
    await expect(open).toBeVisible()
    await service.set(changed, onTablet)
    await open.tap()
    const isShown = () =>
      page.evaluate(
        (text) =>
          document.body.innerText.includes(text) ||
          [...document.querySelectorAll('textarea')].some(({ value }) => value === text),
        onTablet,
      )
    await expect.poll(isShown).toBe(true)
    await page.getByPlaceholder(field).fill(onPhone)
    await tap(page, save)
    await expect(page.getByText(/成功/)).toBeVisible()
    expect(await service.get(changed)).toBe(onTablet)
    expect(JSON.stringify(await service.get(changed.replace(/\.\w+$/, '')))).toContain(onPhone)
  })
