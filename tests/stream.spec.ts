import { build, preview } from 'vite'
import { expect, signIn, test as base } from './scene'

/** A page of its own, so that the hosts are played without what the app's pages add to them. */
const test = base.extend<object, { origin: string }>({
  origin: [
    async ({}, use, { workerIndex }) => {
      const outDir = `${import.meta.dirname}/../.cache/stream-host-${workerIndex}`
      const root = `${import.meta.dirname}/stream-host`
      const options = { root, configFile: 'vite.config.ts', logLevel: 'warn' } as const
      await build({ ...options, build: { outDir, emptyOutDir: true } })
      const server = await preview({
        ...options,
        build: { outDir },
        preview: { port: 0, host: '127.0.0.1', strictPort: false },
      })
      await use(server.resolvedUrls!.local[0]!.replace(/\/$/, ''))
      await server.close()
    },
    { scope: 'worker' },
  ],
})

test('a generation tells its price first, and its text grows while it is written', async ({
  page,
  service,
}) => {
  await service.set('stream.pause', 40)
  await signIn(page, service)
  await page.goto('/')
  const generate = page.getByRole('button', { name: '生成背景' })
  const text = page.getByRole('article')

  await generate.tap()
  await expect(page.getByText(/^本次配置费用 500 字包。\n当前可用 \d+ 字包。$/)).toBeVisible()
  await page.getByRole('button', { name: '取消' }).tap()
  await expect(page.getByText('已取消生成')).toBeVisible()
  expect(await service.requests('novel.php')).toHaveLength(0)

  await generate.tap()
  await page.getByRole('button', { name: '确认生成' }).tap()
  await expect(text).not.toBeEmpty()
  const beginning = await text.innerText()
  await expect(page.getByText('生成中')).toBeVisible()
  await expect(page.getByText('已完成')).toBeVisible()
  const whole = await text.innerText()
  expect(whole.startsWith(beginning)).toBe(true)
  expect(whole.length).toBeGreaterThan(beginning.length)
  expect(whole).not.toContain('\ufffd')
})
