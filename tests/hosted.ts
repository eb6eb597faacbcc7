import { build, preview } from 'vite'
import { test as base } from './scene'

/**
 * Tests with this fixture open the small pages in `page-host/`, which show a shared component without the app's real
 * pages.
 */
export const test = base.extend<object, { origin: string }>({
  origin: [
    async ({}, use, { workerIndex }) => {
      const outDir = `${import.meta.dirname}/../.cache/page-host-${workerIndex}`
      const root = `${import.meta.dirname}/page-host`
      const publicDir = `${import.meta.dirname}/../public`
      const options = { root, publicDir, configFile: 'vite.config.ts', logLevel: 'warn' } as const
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
