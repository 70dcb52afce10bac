import { DocumentGuardError } from './documentGuard'
import { truncateExtractedText } from './extractedText'
import { OFFICE_READERS, type OfficeOrder, type OfficeReply } from './officeReaders'

async function replyTo({ kind, bytes }: OfficeOrder): Promise<OfficeReply> {
  try {
    const extract = await OFFICE_READERS[kind]()
    return { text: truncateExtractedText(await extract(bytes)) }
  } catch (error) {
    if (!(error instanceof DocumentGuardError)) return { failure: String(error) }
    return { refusal: { message: error.message, values: error.values } }
  }
}

self.onmessage = async ({ data }: MessageEvent<OfficeOrder>) => self.postMessage(await replyTo(data))
