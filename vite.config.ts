import type { Plugin } from 'vite'
import { fileURLToPath } from 'node:url'
import { VantResolver } from '@vant/auto-import-resolver'
import vue from '@vitejs/plugin-vue'
import unocss from 'unocss/vite'
import components from 'unplugin-vue-components/vite'
import { defineConfig } from 'vitest/config'
import { api } from './scripts/api'
import { widgetIcons } from './scripts/widgetIcons'

const folder = (name: string) => fileURLToPath(new URL(name, import.meta.url))

/** Every browser that runs the app reads woff2: the older files stay out, and so do those of other sites. */
const newestFonts: Plugin = {
  name: 'newest-fonts',
  enforce: 'pre',
  transform: (code, id) => /\.css(?:$|\?)/.test(id) ? code.replace(/,\s*url\([^)]*\.woff\b[^)]*\)\s*format\(["']woff["']\)/g, '') : undefined,
}

const widgets = VantResolver({ importStyle: !process.env.VITEST })
/** Popups know the back key. */
const ownPopup = (name: string) => name === 'VanPopup' ? { ...widgets.resolve(name) as object, name: 'default', from: folder('src/platform/Popup.vue') } : undefined

export default defineConfig(({ isSsrBuild }) => ({
  plugins: [
    newestFonts,
    widgetIcons,
    vue(),
    components({ dirs: [], dts: false, resolvers: [ownPopup, widgets] }),
    !process.env.VITEST && unocss(),
    api(),
  ],
  resolve: {
    alias: { '@domain': folder('domain'), '@server': folder('server'), '@': folder('src') },
  },
  build: {
    outDir: isSsrBuild ? 'dist/server' : 'dist/app',
    copyPublicDir: !isSsrBuild,
    // Beside the app: what the server prints, and the page of the support.
    rollupOptions: isSsrBuild
      ? {}
      : {
          input: ['index.html', 'print.html', 'chat.html'],
          // A phone fetches a few files sooner than forty small ones.
          output: { experimentalMinChunkSize: 1500 },
        },
    target: isSsrBuild ? 'node20' : 'es2022',
    chunkSizeWarningLimit: 1500,
  },
  // Found at once, so that a page opened for the first time doesn't reload.
  optimizeDeps: { include: ['vant/es', 'vant/es/*/style/index', 'sanitize-html', '@vueuse/core'] },
  cacheDir: `node_modules/.vite-${process.env.PORT ?? ''}`,
  server: { host: 'localhost', port: Number(process.env.PORT ?? 8080), strictPort: true },
  test: {
    environment: './tests/environment.ts',
    include: ['{src,domain,server,tests}/**/*.test.ts'],
    env: { NODE_ENV: 'development', TZ: 'Asia/Shanghai' },
    globalSetup: './tests/passingFiles.ts',
    setupFiles: ['./tests/setup.ts'],
    // A busy machine takes its time, and the first browser on a new one is unpacked first.
    testTimeout: 60_000,
    hookTimeout: 60_000,
    expect: { poll: { timeout: 15_000 } },
    // What a page still asks for while the user signs out ends there, in the app as in a test.
    onUnhandledError: ({ message }) => message !== 'token 不存在',
  },
}))
