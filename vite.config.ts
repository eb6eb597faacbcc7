import { fileURLToPath } from 'node:url'
import { getRequestListener } from '@hono/node-server'
import vue from '@vitejs/plugin-vue'
import { build, defineConfig, type Connect, type Plugin } from 'vite'
import { namedPages } from './scripts/named-pages.ts'
import { workers } from './scripts/setup.mjs'
import { createService, isServicePath } from './service/app.ts'

/** Runs the local service on the same port as the app, both for `npm start` and for the built app in tests. */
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

/**
 * Adds a comment to each script file that tells Chromium to compile all functions while the file is still loading.
 * Most of them run as soon as the page opens.
 */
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

/**
 * Builds the writing community, a separate app that is shown in an iframe. It has a build of its own: if both apps
 * were built together, they would share their start file, and each would load code of the other.
 */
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
          // Code that two or more views share goes into one file, so that opening a view loads only two files. The
          // carousel (`vant/es/swipe`) stays out of this file, because most views never need it: only pictures in full
          // size and the front page of the website use it.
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
  // An absolute path, because the app can also be opened at other paths of the website.
  base: '/',
  plugins: [vue(), localService(), compileEarly, writingCommunity],
  resolve: { alias: { '@': fileURLToPath(new URL('./src', import.meta.url)) } },
  server: { port: Number(process.env.PORT) || 5173, host: true },
  preview: { port: Number(process.env.PORT) || 5173, host: true },
  define: { __VUE_OPTIONS_API__: 'false', __NAMED_PAGES__: namedPages() },
  build: {
    // The oldest supported browsers. On older ones, `index.html` tells the user what to update.
    target: ['ios15.5', 'chrome108'],
    modulePreload: { polyfill: false },
    outDir: process.env.OUT_DIR || 'dist',
    rolldownOptions: {
      output: {
        // Everything that the first page needs is put into one file, because each additional file costs time on a
        // phone.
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
