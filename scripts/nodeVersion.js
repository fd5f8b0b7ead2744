// Plain JavaScript, so that even an old Node.js can print the message.
import process from 'node:process'

const [major, minor] = process.versions.node.split('.').map(Number)
if (major < 20 || (major === 20 && minor < 19)) {
  console.error(`This needs Node.js 20.19 or newer; here is ${process.versions.node}.`)
  process.exit(1)
}
