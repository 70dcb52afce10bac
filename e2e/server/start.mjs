// Serves the two builds to the browser tests: the demo, and the live application with a backend behind it.
import { readFile } from 'node:fs/promises'
import { createServer } from 'node:http'
import { extname, join, normalize } from 'node:path'
import { createServer as createVite } from 'vite'

const [demoPort, livePort] = process.argv.slice(2).map(Number)

const TYPES = {
  '.html': 'text/html; charset=utf-8',
  '.js': 'text/javascript; charset=utf-8',
  '.css': 'text/css; charset=utf-8',
  '.svg': 'image/svg+xml',
  '.json': 'application/json',
  '.webmanifest': 'application/manifest+json',
  '.png': 'image/png',
  '.woff2': 'font/woff2',
  '.mp4': 'video/mp4',
}

process.env.QC_API_MODE = 'mock'
const vite = await createVite({
  server: { middlewareMode: true, hmr: false, ws: false, watch: null },
  appType: 'custom',
  logLevel: 'error',
})
const { serveApi } = await vite.ssrLoadModule('/e2e/server/backend.ts')

const files = folder => async (request, response) => {
  const path = normalize(decodeURIComponent(new URL(request.url, 'http://localhost').pathname))
  const file = join(folder, path.endsWith('/') ? `${path}index.html` : path)
  try {
    const content = await readFile(file)
    response
      .writeHead(200, { 'Content-Type': TYPES[extname(file)] ?? 'application/octet-stream' })
      .end(content)
  } catch {
    response.writeHead(404).end()
  }
}

createServer(files('.cache/demo')).listen(demoPort)
const liveFiles = files('.cache/live')
createServer((request, response) => {
  const serve = request.url.startsWith('/app/') ? serveApi : liveFiles
  serve(request, response).catch(error => {
    console.error(error)
    response.destroy()
  })
}).listen(livePort)
