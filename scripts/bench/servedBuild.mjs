import { readFileSync } from 'node:fs'
import { createServer, request as send } from 'node:http'
import { extname, join } from 'node:path'
import { brotliCompressSync } from 'node:zlib'

const TYPES = {
  '.html': 'text/html; charset=utf-8',
  '.js': 'text/javascript; charset=utf-8',
  '.css': 'text/css; charset=utf-8',
  '.svg': 'image/svg+xml',
}

/** Serves a build as users get it, compressed; what is no file of it, the server at `backend` answers. */
export async function serveBuild(folder, backend) {
  const { '*': headers } = JSON.parse(readFileSync(join(folder, 'security-headers.json'), 'utf8'))
  const files = new Map()
  const compressed = path => {
    if (!files.has(path)) files.set(path, brotliCompressSync(readFileSync(join(folder, path))))
    return files.get(path)
  }

  const server = createServer((request, response) => {
    const { pathname } = new URL(request.url, backend)
    const path = pathname === '/' ? '/index.html' : pathname
    const type = TYPES[extname(path)]
    if (type) {
      response.writeHead(200, { ...headers, 'Content-Type': type, 'Content-Encoding': 'br' })
      response.end(compressed(path))
      return
    }
    const { method, headers: sent } = request
    const forwarded = send(new URL(request.url, backend), { method, headers: sent }, answer => {
      response.writeHead(answer.statusCode, answer.headers)
      answer.pipe(response)
    })
    request.pipe(forwarded.on('error', () => response.destroy()))
  })
  await new Promise(resolve => server.listen(0, 'localhost', resolve))
  return {
    url: `http://localhost:${server.address().port}`,
    weightOf: path => compressed(path).length,
  }
}
