import { accessSync, constants, mkdirSync } from 'node:fs'
import { resolve } from 'node:path'
import { serve } from '@hono/node-server'
import { createServer } from './app'

const { PORT = '8080', HOST = 'localhost', DATA = 'data' } = process.env

function stop(reason: string): never {
  console.error(reason)
  process.exit(1)
}

const data = resolve(DATA)
try {
  mkdirSync(data, { recursive: true })
  accessSync(data, constants.W_OK)
}
catch {
  stop(`The data folder ${data} can't be written. Name another one with DATA.`)
}

const { fetch, services } = createServer({ data })
const server = serve({ fetch, port: Number(PORT), hostname: HOST }, () => {
  console.log(`Ready: http://${HOST}:${PORT}`)
  services.pictures.prepare().catch(fault => console.warn(`No pictures of templates: ${fault.message}`))
})
server.on('error', (fault: NodeJS.ErrnoException) => stop(fault.code === 'EADDRINUSE'
  ? `Port ${PORT} is taken. Name another one with PORT.`
  : `Can't start at ${HOST}:${PORT}: ${fault.message}`))

for (const signal of ['SIGINT', 'SIGTERM'] as const) {
  process.on(signal, () => {
    server.close()
    services.store.close()
    process.exit(0)
  })
}
