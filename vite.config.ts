import { fileURLToPath } from 'node:url'
import { VantResolver } from '@vant/auto-import-resolver'
import vue from '@vitejs/plugin-vue'
import unocss from 'unocss/vite'
import components from 'unplugin-vue-components/vite'
import { defineConfig } from 'vitest/config'
import { api } from './scripts/api'

const folder = (name: string) => fileURLToPath(new URL(name, import.meta.url))

export default defineConfig(({ isSsrBuild }) => ({
  plugins: [
    vue(),
    components({ dirs: [], dts: false, resolvers: [VantResolver({ importStyle: !process.env.VITEST })] }),
    !process.env.VITEST && unocss(),
    api(),
  ],
  resolve: {
    alias: { '@domain': folder('domain'), '@server': folder('server'), '@': folder('src') },
  },
  build: {
    outDir: isSsrBuild ? 'dist/server' : 'dist/app',
    copyPublicDir: !isSsrBuild,
    target: isSsrBuild ? 'node20' : 'es2022',
    chunkSizeWarningLimit: 1500,
  },
  server: { host: '127.0.0.1', port: 8080, strictPort: true },
  test: {
    environment: './tests/environment.ts',
    include: ['{src,domain,server,tests}/**/*.test.ts'],
    env: { NODE_ENV: 'development', TZ: 'Asia/Shanghai' },
    setupFiles: ['./tests/setup.ts'],
  },
}))
