import { translate } from '../i18n/translate'
import { claimFailure, fetchTwice } from './missingPart'
import { isPageServed } from './pageServed'
import { isStaleChunkError } from './recovery'

/** What a task needs cannot be had; the message tells the user why. */
export class MissingToolError extends Error {}

/** Fetches what one task needs. The page is not renewed for it: files that wait to be sent would be lost. */
export async function fetchTool<Tool>(load: () => Promise<Tool>, isServed = isPageServed): Promise<Tool> {
  try {
    return await fetchTwice(load, isServed)
  } catch (error) {
    if (!isStaleChunkError(error)) throw error
    claimFailure(error)
    const reason = (await isServed())
      ? '栖川刚发布了新版本，当前页面还是旧的，重新载入即可继续。'
      : '网络没连上，检查一下网络（或正在使用的代理/加速器）后重试。'
    throw new MissingToolError(translate(reason), { cause: error })
  }
}
