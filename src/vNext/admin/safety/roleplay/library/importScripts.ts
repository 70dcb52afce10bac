import type { QichuanApi } from '../../../../core/api/QichuanApi'
import type { AdminRoleCardInput } from '../../../../core/api/types'
import { toApiError } from '../../../../core/errors'
import { makeIdempotencyKey } from '../../../../core/idempotency'
import { readScriptFile } from '../../../../roleplay/cardWriting'

interface ImportResult {
  readonly importedCount: number
  /** One line for each file that was refused: its name and why. */
  readonly refusals: readonly string[]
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

/**
 * Makes a hidden script of each text file, one after another. `isWanted` is asked before each: whoever signs in
 * meanwhile has not asked for the rest.
 */
export async function importScripts(
  { admin }: Pick<QichuanApi, 'admin'>,
  files: readonly File[],
  isWanted: () => boolean,
): Promise<ImportResult> {
  const refusals: string[] = []
  const cutFiles: string[] = []
  let importedCount = 0
  for (const file of files) {
    if (!isWanted()) break
    try {
      const { name, text, isCut } = await readScriptFile(file)
      await admin.createRoleplayCard(scriptOf(name, text), makeIdempotencyKey('roleplay-batch'))
      importedCount += 1
      if (isCut) cutFiles.push(file.name)
    } catch (error) {
      refusals.push(`${file.name}：${toApiError(error).message}`)
    }
  }
  return { importedCount, refusals, cutFiles }
}
