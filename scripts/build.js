// Builds the app and the server in parallel. This requires bypassing Vite's lock, which allows only one build at a
// time.
import { spawn } from 'node:child_process'
import process from 'node:process'
import { fileURLToPath } from 'node:url'
import { getHeapStatistics } from 'node:v8'
import './nodeVersion.js'

const vite = fileURLToPath(new URL('bin/vite.js', import.meta.resolve('vite/package.json')))
// By default, Node.js uses up to half of the machine's memory. With 2 GB, that may be too little.
const memory = Math.max(1200, Math.floor(getHeapStatistics().heap_size_limit / 1024 / 1024))
for (const parts of [[], ['--ssr']]) {
  spawn(process.execPath, [`--max-old-space-size=${memory}`, vite, 'build', '--logLevel', 'warn', '--bypass-lock', ...parts], { stdio: 'inherit' })
    .on('exit', (code, signal) => {
      if (signal === 'SIGKILL')
        console.error('The build was killed: it takes 1.5 GB of memory. Stop the server during the build if it runs on the same machine.')
      process.exitCode ||= code ?? 1
    })
}
