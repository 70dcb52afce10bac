import { translate } from '../../core/i18n/translate'

/** A document that must not be read further; its message is shown to the user as it stands. */
export class DocumentGuardError extends Error {
  override readonly name = 'DocumentGuardError'

  constructor(message = translate('压缩文件结构异常或解压后过大，已停止读取')) {
    super(message)
  }
}
