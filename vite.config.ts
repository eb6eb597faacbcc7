import { fileURLToPath } from 'node:url'
import { getRequestListener } from '@hono/node-server'
import vue from '@vitejs/plugin-vue'
import { build, defineConfig, type Connect, type Plugin } from 'vite'
import { namedPages } from './scripts/named-pages.ts'
import { workers } from './scripts/setup.mjs'
import { createService, isServicePath } from './service/app.ts'

/** The local service answers on the app's own port, in development and for a built app under test. */
function localService(): Plugin {
  const answer = (): Connect.NextHandleFunction => {
    const listener = getRequestListener(createService().fetch, { overrideGlobalObjects: false })
    return (request, reply, next) =>
      isServicePath(request.url ?? '') ? void listener(request, reply) : next()
  }
  return {
    name: 'local-service',
    configureServer: (server) => void server.middlewares.use(answer()),
    configurePreviewServer: (server) => void server.middlewares.use(answer()),
  }
}

/** Most of a file runs as soon as its page opens: browsers may compile all of it while it is still arriving. */
const compileEarly: Plugin = {
  name: 'compile-early',
  enforce: 'post',
  generateBundle: {
    order: 'post',
    handler(_options, bundle) {
      for (const file of Object.values(bundle))
        if (file.type === 'chunk') file.code = `//# allFunctionsCalledOnLoad\n${file.code}`
    },
  },
}

/** An app of its own, in a frame of this one: built in the same run, both would start with the same file. */
const writingCommunity: Plugin = {
  name: 'writing-community',
  apply: ({ root, build }, { command }) => command === 'build' && !root && !build?.rolldownOptions?.input,
  writeBundle: ({ dir }) =>
    build({
      logLevel: 'warn',
      build: {
        outDir: dir,
        emptyOutDir: false,
        copyPublicDir: false,
        rolldownOptions: {
          input: 'hybrid/html/writing-community/index.html',
          // A view opens with two files: its own, and what it shares with others. None of them has a carousel: that
          // belongs to pictures at full size and to the website.
          output: {
            codeSplitting: {
              groups: [{ name: 'views', minShareCount: 2, test: (id) => !id.includes('/vant/es/swipe') }],
            },
          },
        },
      },
    }).then(() => {}),
}

export default defineConfig({
  // Absolute, so that the app also starts at a path of the website.
  base: '/',
  plugins: [vue(), localService(), compileEarly, writingCommunity],
  resolve: { alias: { '@': fileURLToPath(new URL('./src', import.meta.url)) } },
  server: { port: Number(process.env.PORT) || 5173, host: true },
  preview: { port: Number(process.env.PORT) || 5173, host: true },
  define: { __VUE_OPTIONS_API__: 'false', __NAMED_PAGES__: namedPages() },
  build: {
    // The oldest phones that the app runs on; `index.html` tells all others what to update.
    target: ['ios15.5', 'chrome108'],
    modulePreload: { polyfill: false },
    outDir: process.env.OUT_DIR || 'dist',
    rolldownOptions: {
      output: {
        // What the first page needs arrives in one piece: a phone pays for every file, however small.
        codeSplitting: { groups: [{ name: 'start', tags: ['$initial'] }] },
      },
    },
  },
  test: {
    environment: 'jsdom',
    setupFiles: 'scripts/browser-storage.ts',
    include: ['{src,service,scripts,hybrid}/**/*.test.ts'],
    testTimeout: 10_000,
    maxWorkers: workers,
  },
} as Parameters<typeof defineConfig>[0])
