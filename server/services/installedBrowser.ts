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
const paths = [
  ...['Google Chrome', 'Chromium', 'Microsoft Edge'].map(name => `/Applications/${name}.app/Contents/MacOS/${name}`),
  ...['C:/Program Files', 'C:/Program Files (x86)', process.env.LOCALAPPDATA ?? 'C:'].flatMap(folder =>
    ['Google/Chrome/Application/chrome.exe', 'Microsoft/Edge/Application/msedge.exe'].map(name => `${folder}/${name}`)),
]

/** The path of an installed browser, if there is one. The environment variable `CHROME` can name another path. */
export function installedBrowser() {
  const folders = process.env.PATH?.split(delimiter) ?? []
  return [process.env.CHROME ?? '', ...folders.flatMap(folder => names.map(name => join(folder, name))), ...paths].find(path => path && existsSync(path))
}

/**
 * Whether the browser from `npm install` can run here. It is built for Linux on x64, and needs this loader, which
 * Alpine lacks.
 */
const canUseBundled = () => process.platform === 'linux' && process.arch === 'x64' && existsSync('/lib64/ld-linux-x86-64.so.2')

export const canPrint = () => canUseBundled() || !!installedBrowser()
export const noBrowser = 'PDFs, pictures and tests need Chrome, Chromium or Edge: install one, or name its file with CHROME.'
