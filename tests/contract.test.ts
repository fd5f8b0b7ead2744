import type { Route } from '@/platform/routes'
import { createApi, declaredCalls } from '@server/api'
import { areas } from '@server/app'
import { createServices } from '@server/services'
import { expect, it } from 'vitest'

const tables = import.meta.glob<Route[]>('../src/pages/**/routes.ts', { eager: true, import: 'default' })

const fieldsOf = (path: string) => Object.keys(declaredCalls.get(path.slice(1))?.fields ?? {}).sort().join(' ')

it('addresses of calls and pages stay as programs outside know them', async () => {
  const endpoints = createApi(createServices(), areas).routes.filter(({ method }) => method !== 'ALL')
  const calls = endpoints.map(({ method, path }) => `${method} ${path} ${fieldsOf(path)}`.trimEnd())
  const pages = Object.values(tables).flat().map(({ path }) => path)
  // What is new comes in by `npx vitest run tests/contract.test.ts -u`. Nothing may go.
  await expect(`${[...calls, ...pages].sort().join('\n')}\n`).toMatchFileSnapshot('contract.txt')
})
