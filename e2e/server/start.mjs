// Serves the two builds to the browser tests: the demo, and the live application with a backend behind it.
// Takes the two ports; without them it finds free ones. Its first line tells which, once both are served.
import { existsSync } from 'node:fs'
import { readFile } from 'node:fs/promises'
import { createServer } from 'node:http'
import { extname, join, posix } from 'node:path'
import { createServer as createVite } from 'vite'

const [demoPort = 0, livePort = 0] = process.argv.slice(2).map(Number)

for (const build of ['.cache/demo', '.cache/live']) {
  if (existsSync(join(build, 'index.html'))) continue
  console.error(`There is no build in ${build}. "npm test" makes both that are served here.`)
  process.exit(1)
}

const TYPES = {
  '.html': 'text/html; charset=utf-8',
  '.js': 'text/javascript; charset=utf-8',
  '.css': 'text/css; charset=utf-8',
  '.svg': 'image/svg+xml',
  '.json': 'application/json',
  '.webmanifest': 'application/manifest+json',
  '.png': 'image/png',
  '.jpg': 'image/jpeg',
  '.woff2': 'font/woff2',
  '.mp4': 'video/mp4',
}

process.env.QC_API_MODE = 'mock'
const vite = await createVite({
  server: { middlewareMode: true, hmr: false, ws: false, watch: null },
  appType: 'custom',
  logLevel: 'error',
})
const { isApiAddress, serveApi } = await vite.ssrLoadModule('/e2e/server/backend.ts')

const files = folder => async (request, response) => {
  const headers = JSON.parse(await readFile(join(folder, 'security-headers.json'), 'utf8'))
  const path = posix.normalize(decodeURIComponent(new URL(request.url, 'http://localhost').pathname))
  const file = join(folder, path.endsWith('/') ? `${path}index.html` : path)
  try {
    const content = await readFile(file)
    response
      .writeHead(200, {
        ...(headers[path] ?? headers['*']),
        'Content-Type': TYPES[extname(file)] ?? 'application/octet-stream',
      })
      .end(content)
  } catch {
    response.writeHead(404).end()
  }
}

const listen = (serve, port) =>
  new Promise((resolve, reject) => {
    const server = createServer((request, response) => {
      serve(request, response).catch(error => {
        console.error(error)
        response.destroy()
      })
    })
    server.on('error', reject).listen(port, 'localhost', () => resolve(server.address().port))
  })

const liveFiles = files('.cache/live')
const ports = await Promise.all([
  listen(files('.cache/demo'), demoPort),
  listen(
    (request, response) => (isApiAddress(request.url) ? serveApi : liveFiles)(request, response),
    livePort,
  ),
])
console.log(`demo: http://localhost:${ports[0]} live: http://localhost:${ports[1]}`)
