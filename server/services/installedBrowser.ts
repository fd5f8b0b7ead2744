import { existsSync } from 'node:fs'
import { delimiter, join } from 'node:path'

const names = [
  'google-chrome',
  'google-chrome-stable',
  'chromium',
  'chromium-browser',
  'chrome',
  'microsoft-edge',
  'microsoft-edge-stable',
  'chrome.exe',
  'msedge.exe',
]
const places = [
  ...['Google Chrome', 'Chromium', 'Microsoft Edge'].map(name => `/Applications/${name}.app/Contents/MacOS/${name}`),
  ...['C:/Program Files', 'C:/Program Files (x86)', process.env.LOCALAPPDATA ?? 'C:'].flatMap(folder =>
    ['Google/Chrome/Application/chrome.exe', 'Microsoft/Edge/Application/msedge.exe'].map(name => `${folder}/${name}`)),
]

/** A browser that the machine has, if any. `CHROME` names one that stands elsewhere. */
export function installedBrowser() {
  const folders = process.env.PATH?.split(delimiter) ?? []
  return [process.env.CHROME ?? '', ...folders.flatMap(folder => names.map(name => join(folder, name))), ...places].find(path => path && existsSync(path))
}

/** The browser that comes with `npm install` runs on Linux with x64 alone. */
export const canPrint = () => (process.platform === 'linux' && process.arch === 'x64') || !!installedBrowser()
