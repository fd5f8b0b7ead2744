/*
 * Lists the server's calls with their declared fields, together with the paths of the app's pages,
 * and compares the sorted list with contract.txt. A call, page or field that is missing or new
 * therefore makes the test fail.
 */
import type { Route } from '@/platform/routes'
import { createApi, declaredCalls } from '@server/api'
import { areas } from '@server/app'
import { createServices } from '@server/services'
import { expect, it } from 'vitest'

const tables = import.meta.glob<Route[]>('../src/pages/**/routes.ts', { eager: true, import: 'default' })

/**
 * Calls are declared without the leading slash. A call without declared fields gives an empty
 * text.
 */
const fieldsOf = (path: string) => Object.keys(declaredCalls.get(path.slice(1))?.fields ?? {}).sort().join(' ')

it('no page, call or field that other programs use has disappeared', async () => {
  const endpoints = createApi(createServices(), areas).routes.filter(({ method }) => method !== 'ALL')
  const calls = endpoints.map(({ method, path }) => `${method} ${path} ${fieldsOf(path)}`.trimEnd())
  const pages = Object.values(tables).flat().map(({ path }) => path)
  // To add new ones, run `npx vitest run tests/contract.test.ts -u`. None may be removed.
  await expect(`${[...calls, ...pages].sort().join('\n')}\n`).toMatchFileSnapshot('contract.txt')
})
