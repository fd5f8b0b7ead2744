// Builds the app and the server, both at once: neither needs the other.
import { spawn } from 'node:child_process'
import process from 'node:process'
import { fileURLToPath } from 'node:url'
import './nodeVersion.js'

const vite = fileURLToPath(new URL('bin/vite.js', import.meta.resolve('vite/package.json')))
for (const parts of [[], ['--ssr']]) {
  spawn(process.execPath, [vite, 'build', '--logLevel', 'warn', ...parts], { stdio: 'inherit' })
    .on('exit', code => process.exitCode ||= code ?? 1)
}
