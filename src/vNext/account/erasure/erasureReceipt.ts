import { translate } from '../../core/i18n/translate'

/** Both are needed to ask for the request's progress once the account is gone. The token is shown once. */
export interface HeldReceipt {
  readonly requestId: string
  readonly token: string
}

export function buildErasureReceiptText({ requestId, token }: HeldReceipt): string {
  const lines = [
    translate('栖川注销回执'),
    `${translate('申请编号')}: ${requestId}`,
    `${translate('回执密钥')}: ${token}`,
    translate('请在栖川登录页打开「注销回执查询」，手动输入编号与密钥。密钥等同查看回执的凭证，请妥善保管。'),
  ]
  return lines.map(line => `${line}\n`).join('')
}

export const erasureReceiptFile = (receipt: HeldReceipt) => ({
  blob: new Blob([buildErasureReceiptText(receipt)], { type: 'text/plain;charset=utf-8' }),
  name: `qichuan-erasure-${receipt.requestId}.txt`,
})
