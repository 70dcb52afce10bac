/** How many bytes a base64 data address stands for, without decoding it. */
export function dataUrlByteSize(url: string): number {
  const padding = /=*$/.exec(url.slice(-4))?.[0].length ?? 0
  return Math.floor(((url.length - url.indexOf(',') - 1) * 3) / 4) - padding
}
