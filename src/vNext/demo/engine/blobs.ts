const BASE64_MARK = /;base64$/i

interface Base64Reader {
  fromBase64(text: string): Uint8Array<ArrayBuffer>
}
const isBase64Reader = (type: object): type is Base64Reader => 'fromBase64' in type

function bytesOfBase64(text: string): Uint8Array<ArrayBuffer> {
  // Several times faster, where the browser has it: a picture of 8 MB would hold up the page.
  if (isBase64Reader(Uint8Array)) return Uint8Array.fromBase64(text)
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
