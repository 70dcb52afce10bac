import { fetchTool } from '../../core/diagnostics/missingTool'
import { DocumentGuardError } from './documentGuard'
import { OFFICE_READERS, type OfficeKind, type OfficeOrder, type OfficeReply } from './officeReaders'

export { checkZipArchive } from './archive'

/** Reads an office file in a worker, because it can take seconds; on the page where no worker starts. */
export async function extractOfficeText(kind: OfficeKind, bytes: Uint8Array): Promise<string> {
  const reply = await askWorker({ kind, bytes })
  if (!reply) return (await fetchTool(OFFICE_READERS[kind]))(bytes)
  if ('text' in reply) return reply.text
  if ('refusal' in reply) throw new DocumentGuardError(reply.refusal.message, reply.refusal.values)
  throw new Error(reply.failure)
}

function startWorker(): Worker | null {
  try {
    return new Worker(new URL('./officeWorker.ts', import.meta.url), { type: 'module' })
  } catch {
    return null
  }
}

function askWorker(order: OfficeOrder): Promise<OfficeReply | null> {
  return new Promise(resolve => {
    const worker = startWorker()
    if (!worker) return resolve(null)
    const settle = (reply: OfficeReply | null) => {
      worker.terminate()
      resolve(reply)
    }
    worker.onmessage = ({ data }: MessageEvent<OfficeReply>) => settle(data)
    worker.onerror = () => settle(null)
    worker.postMessage(order)
  })
}
