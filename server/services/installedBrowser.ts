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

/** The browser that comes with `npm install` is for Linux with x64. Alpine lacks the loader that starts it. */
const comesAlong = () => process.platform === 'linux' && process.arch === 'x64' && existsSync('/lib64/ld-linux-x86-64.so.2')

export const canPrint = () => comesAlong() || !!installedBrowser()
export const noBrowser = 'PDFs, pictures and tests need Chrome, Chromium or Edge: install one, or name its file with CHROME.'
