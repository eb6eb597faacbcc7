import { ensurePackages } from './setup.mjs'

ensurePackages()
const { createServer } = await import('vite')
const server = await createServer({ server: { open: Boolean(process.stdout.isTTY) } })
await server.listen()
server.printUrls()
