import type { TranslateVars } from '../../core/i18n/translate'

/**
 * A document that must not be read further. Its message is for the user, who gets it translated: the readers
 * may run where the texts are not.
 */
export class DocumentGuardError extends Error {
  override readonly name = 'DocumentGuardError'
  readonly values: TranslateVars

  constructor(message = '压缩文件结构异常或解压后过大，已停止读取', values: TranslateVars = {}) {
    super(message)
    this.values = values
  }
}

export const passwordError = (): DocumentGuardError =>
  new DocumentGuardError('「{name}」设有密码，请去掉密码后再上传')
