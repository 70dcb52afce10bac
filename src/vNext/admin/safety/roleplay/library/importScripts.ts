import type { QichuanApi } from '../../../../core/api/QichuanApi'
import type { AdminRoleCardInput } from '../../../../core/api/types'
import { toApiError } from '../../../../core/errors'
import { sha256Fingerprint } from '../../../../core/idempotency'
import { readScriptFile } from '../../../../roleplay/cardWriting'
import { createActionKeys } from '../../../../shell/kit/data/actionKeys'
import { isInDoubt, onlyReading } from '../../../../shell/kit/data/doubt'
import { readDraft, writeDraft } from '../../../../shell/kit/data/drafts'

/** What did not become a script, as far as anybody knows. */
export interface Leftovers {
  /** One line for each file that was refused: its name and why. */
  readonly refusals: readonly string[]
  /** Names of files that may have become scripts: no answer came. */
  readonly unanswered: readonly string[]
}

interface ImportResult extends Leftovers {
  readonly importedCount: number
  /** Imported, but only their beginning. */
  readonly cutFiles: readonly string[]
}

const scriptOf = (name: string, scriptText: string): AdminRoleCardInput => ({
  type: 'script',
  name,
  description: '',
  scriptText,
  firstMes: `*你翻开了《${name}》*\n准备好了就说「开始」。`,
})

interface ImportOptions {
  readonly admin: QichuanApi['admin']
  readonly files: readonly File[]
  readonly userId: string
  /** Asked before each file: whoever signs in meanwhile has not asked for the rest. */
  readonly isWanted: () => boolean
}

/** Makes a hidden script of each text file, one after another. */
export async function importScripts({
  admin,
  files,
  userId,
  isWanted,
}: ImportOptions): Promise<ImportResult> {
  // A file keeps its key until it has its answer, also through a reload: imported once more, it is the same script.
  const place = { userId, name: 'roleplay-batch', id: null }
  const keys = createActionKeys(place.name, 'answer')
  keys.resume(readDraft(place)?.sent?.keys ?? {})
  const keep = () => writeDraft(place, { before: {}, mine: {}, sent: { mine: {}, keys: keys.held() } })

  const refusals: string[] = []
  const unanswered: string[] = []
  const cutFiles: string[] = []
  let importedCount = 0
  for (const file of files) {
    if (!isWanted()) break
    // Phones give a file another date each time that it is picked: only its words tell it from others.
    let fingerprint = ''
    try {
      const { name, text, isCut } = await onlyReading(readScriptFile(file))
      const script = scriptOf(name, text)
      fingerprint = await sha256Fingerprint(JSON.stringify(script))
      const key = keys.keyFor(fingerprint, script)
      keep()
      await admin.createRoleplayCard(script, key)
      keys.succeeded(fingerprint)
      importedCount += 1
      if (isCut) cutFiles.push(file.name)
    } catch (failure) {
      const error = toApiError(failure)
      keys.failed(fingerprint, error)
      if (isInDoubt(error)) unanswered.push(file.name)
      else refusals.push(`${file.name}：${error.message}`)
    }
    keep()
  }
  return { importedCount, refusals, unanswered, cutFiles }
}
