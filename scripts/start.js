// Builds what is older than its sources, then serves it.
import { execSync } from 'node:child_process'
import { accessSync, constants, readdirSync, statSync } from 'node:fs'
import './nodeVersion.js'

// A folder is as new as what was last added to it or taken from it.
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
// What users see of the operator stands in `.env`, where there is one.
if (Math.max(builtAt('.env'), ...sources.map(newest)) > built) {
  // A service's user can't build, and the machine may start anew while somebody still writes a change.
  if (built && !mayBuild()) {
    console.warn('What has changed since the last build comes in by `npm run build`.')
  }
  else {
    console.log('Building the app …')
    execSync('npm run --silent build', { stdio: 'inherit' })
  }
}
await import('../dist/server/main.js')
