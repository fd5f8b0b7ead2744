// Plain JavaScript, so that an old Node.js can say what it lacks.
import process from 'node:process'

const [major, minor] = process.versions.node.split('.').map(Number)
if (major < 20 || (major === 20 && minor < 19)) {
  console.error(`This needs Node.js 20.19 or newer; here is ${process.versions.node}.`)
  process.exit(1)
}
