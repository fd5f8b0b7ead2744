// Builds the app if its sources have changed, and starts the server.
import { execSync } from 'node:child_process'
import { accessSync, constants, readdirSync, statSync } from 'node:fs'
import './nodeVersion.js'

// The time of a folder changes when files are added or removed.
const newest = path => Math.max(statSync(path).mtimeMs, ...statSync(path).isDirectory() ? readdirSync(path).map(name => newest(`${path}/${name}`)) : [])

const builtAt = (path) => {
  try {
    return statSync(path).mtimeMs
  }
  catch {
    return 0
  }
}

const sources = [
  'src',
  'domain',
  'server',
  'scripts',
  'public',
  'index.html',
  'print.html',
  'chat.html',
  'vite.config.ts',
  'uno.config.ts',
  'package-lock.json',
]
const mayBuild = () => {
  try {
    accessSync('dist', constants.W_OK)
    return true
  }
  catch {
    return false
  }
}

const built = Math.min(builtAt('dist/app/index.html'), builtAt('dist/server/main.js'))
// `.env`, if it exists, contains settings that are part of the build, such as the operator's name.
if (Math.max(builtAt('.env'), ...sources.map(newest)) > built) {
  // Without write access to `dist`, for example in a system service, the last build is started.
  if (built && !mayBuild()) {
    console.warn('The code has changed since the last build. Run `npm run build` to apply the changes.')
  }
  else {
    console.log('Building the app …')
    execSync('npm run --silent build', { stdio: 'inherit' })
  }
}
await import('../dist/server/main.js')
