import type { Inflate } from 'fflate'
import { DocumentGuardError } from './documentGuard'

const MB = 1024 * 1024
const MAX_ZIP_ENTRIES = 2000
const MAX_ZIP_ENTRY_BYTES = 20 * MB
const MAX_ZIP_TOTAL_BYTES = 50 * MB

const ZIP_EOCD_SIGNATURE = 0x06054b50
const ZIP_CENTRAL_HEADER_SIGNATURE = 0x02014b50
const ZIP_LOCAL_HEADER_SIGNATURE = 0x04034b50
const EOCD_BYTES = 22
const CENTRAL_HEADER_BYTES = 46
const LOCAL_HEADER_BYTES = 30
const MAX_COMMENT_BYTES = 0xffff
// Stands where the true figure is in a ZIP64 record; no document of ours is that large.
const ZIP64_COUNT = 0xffff
const ZIP64_SIZE = 0xffffffff

/** Pictures, drawn shapes, embedded files, caches and previews: nothing unpacks them, however large they are. */
const UNREAD = /\/(?:media|drawings|embeddings|pivotCache)\/|^docProps\/thumbnail\./

interface ZipEntry {
  readonly name: string
  readonly isDeflated: boolean
  readonly compressedSize: number
  readonly size: number
  readonly offset: number
}

/** Whether a file begins as archives do; a table whose first column is "PK" does not. */
export const isZipArchive = (bytes: Uint8Array): boolean =>
  bytes[0] === 0x50 && bytes[1] === 0x4b && (bytes[2] ?? 0xff) < 9

/** Refuses an office file that could unpack into gigabytes; reads its directory alone. */
export function checkZipArchive(bytes: Uint8Array): void {
  readDirectory(bytes)
}

/**
 * The entries of an office file by path. Unpacks no more than the checked directory announces, whatever the
 * packed data holds.
 */
export async function unpackArchive(
  bytes: Uint8Array,
  isWanted: (path: string) => boolean = () => true,
): Promise<Map<string, Uint8Array>> {
  const entries = readDirectory(bytes).filter(({ name }) => !name.endsWith('/') && isWanted(name))
  const { Inflate } = await import('fflate')
  return new Map(entries.map(entry => [entry.name, unpackEntry(bytes, entry, Inflate)]))
}

function readDirectory(bytes: Uint8Array): ZipEntry[] {
  const view = new DataView(bytes.buffer, bytes.byteOffset, bytes.byteLength)
  const eocd = findDirectoryEnd(view)
  const count = view.getUint16(eocd + 10, true)
  const size = view.getUint32(eocd + 12, true)
  const start = view.getUint32(eocd + 16, true)
  const isSplit = view.getUint16(eocd + 4, true) !== 0 || view.getUint16(eocd + 6, true) !== 0
  if (isSplit || view.getUint16(eocd + 8, true) !== count) throw new DocumentGuardError()
  if (count === ZIP64_COUNT || size === ZIP64_SIZE || start === ZIP64_SIZE) throw new DocumentGuardError()
  if (count > MAX_ZIP_ENTRIES || start + size > eocd) throw new DocumentGuardError()

  const end = start + size
  const entries: ZipEntry[] = []
  let total = 0
  let at = start
  for (let index = 0; index < count; index++) {
    if (at + CENTRAL_HEADER_BYTES > end || view.getUint32(at, true) !== ZIP_CENTRAL_HEADER_SIGNATURE) {
      throw new DocumentGuardError()
    }
    const nameLength = view.getUint16(at + 28, true)
    const entry = {
      name: new TextDecoder().decode(bytes.subarray(at + 46, at + 46 + nameLength)),
      isDeflated: view.getUint16(at + 10, true) !== 0,
      compressedSize: view.getUint32(at + 20, true),
      size: view.getUint32(at + 24, true),
      offset: view.getUint32(at + 42, true),
    }
    at += CENTRAL_HEADER_BYTES + nameLength + view.getUint16(at + 30, true) + view.getUint16(at + 32, true)
    if (UNREAD.test(entry.name)) continue
    // What is not packed may be larger than it says.
    const largest = Math.max(entry.size, entry.compressedSize)
    total += largest
    if (largest > MAX_ZIP_ENTRY_BYTES || total > MAX_ZIP_TOTAL_BYTES) throw new DocumentGuardError()
    entries.push(entry)
  }
  if (at > end) throw new DocumentGuardError()
  return entries
}

function findDirectoryEnd(view: DataView): number {
  const last = view.byteLength - EOCD_BYTES
  for (let at = last; at >= Math.max(0, last - MAX_COMMENT_BYTES); at--) {
    if (view.getUint32(at, true) !== ZIP_EOCD_SIGNATURE) continue
    const commentLength = view.getUint16(at + 20, true)
    if (at + EOCD_BYTES + commentLength <= view.byteLength) return at
  }
  throw new DocumentGuardError()
}

function unpackEntry(bytes: Uint8Array, entry: ZipEntry, Inflater: typeof Inflate): Uint8Array {
  const view = new DataView(bytes.buffer, bytes.byteOffset, bytes.byteLength)
  const { offset, compressedSize, size } = entry
  if (
    offset + LOCAL_HEADER_BYTES > bytes.length ||
    view.getUint32(offset, true) !== ZIP_LOCAL_HEADER_SIGNATURE
  ) {
    throw new DocumentGuardError()
  }
  const start =
    offset + LOCAL_HEADER_BYTES + view.getUint16(offset + 26, true) + view.getUint16(offset + 28, true)
  const packed = bytes.subarray(start, start + compressedSize)
  if (!entry.isDeflated) return packed

  const unpacked = new Uint8Array(size)
  let filled = 0
  const inflater = new Inflater(chunk => {
    if (filled + chunk.length > size) throw new DocumentGuardError()
    unpacked.set(chunk, filled)
    filled += chunk.length
  })
  // In slices, so that data beyond the announced size is noticed before all of it is unpacked.
  const slice = 64 * 1024
  for (let from = 0; from < packed.length; from += slice) {
    inflater.push(packed.subarray(from, from + slice), from + slice >= packed.length)
  }
  return unpacked
}
