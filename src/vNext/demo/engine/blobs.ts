const BASE64_MARK = /;base64$/i

function bytesOfBase64(text: string): Uint8Array<ArrayBuffer> {
  const binary = atob(text)
  const bytes = new Uint8Array(binary.length)
  for (let index = 0; index < binary.length; index++) bytes[index] = binary.charCodeAt(index)
  return bytes
}

export function dataUrlToBlob(url: string): Blob {
  const comma = url.indexOf(',')
  const header = url.slice('data:'.length, comma)
  const payload = url.slice(comma + 1)
  const type = header.split(';', 1)[0] || 'application/octet-stream'
  return new Blob([BASE64_MARK.test(header) ? bytesOfBase64(payload) : decodeURIComponent(payload)], { type })
}
