import { KeyRound } from 'lucide-react'
import type { ApiKey } from '../../../core/api/types'
import { useApi } from '../../../core/contexts'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { useAsyncResource } from '../../../shell/kit/data/useAsyncResource'
import { Button, ErrorState, Sheet, Skeleton, StateBlock } from '../../../shell/kit/ui'
import { useSheetSubject } from '../../../shell/kit/ui/modal/useSheetAbout'
import { CopyAction, CopyLine } from '../CopyLine'
import { formatConnectionInfo, isSecretNotRecoverable, keyEndpoint } from '../keyTexts'
import { SecretBox } from '../SecretBox'
import { useCopyDesk } from '../useCopyDesk'
import './keySheets.css'

interface RevealKeySheetProps {
  /** Open while there is one. */
  readonly target: ApiKey | null
  readonly onClose: () => void
  readonly onRotate: (key: ApiKey) => void
}

export function RevealKeySheet({ target, onClose, onRotate }: RevealKeySheetProps) {
  const { subject: apiKey, visit } = useSheetSubject(target)
  // Made anew each time: neither the secret nor an answer that comes late outlives the visit.
  return (
    apiKey && (
      <RevealedKey key={visit} apiKey={apiKey} open={target !== null} onClose={onClose} onRotate={onRotate} />
    )
  )
}

interface RevealedKeyProps extends Omit<RevealKeySheetProps, 'target'> {
  readonly apiKey: ApiKey
  readonly open: boolean
}

function RevealedKey({ apiKey, open, onClose, onRotate }: RevealedKeyProps) {
  const { t } = useI18n()
  const { apiKeys } = useApi()
  const desk = useCopyDesk()
  const revealed = useAsyncResource(() => apiKeys.reveal(apiKey.id), [apiKeys, apiKey.id])
  const endpoint = keyEndpoint()
  const secret = revealed.status === 'ready' ? revealed.data.secret : null

  return (
    <Sheet
      open={open}
      onClose={onClose}
      title={t('查看密钥')}
      footnote={secret && t('密钥之后也可以在列表里随时查看，请妥善保管，不要发给他人')}
    >
      {revealed.status === 'loading' && (
        <div className="qc-keysecret" role="status" aria-label={t('加载中')}>
          <Skeleton height={120} radius={16} />
          <Skeleton height={44} radius={10} />
        </div>
      )}
      {secret && (
        <div className="qc-keysecret">
          <SecretBox name={apiKey.name} secret={secret} />
          <CopyLine text={endpoint} label="复制接入地址" field="endpoint" desk={desk} />
          <div className="qc-keysecret-do">
            <CopyAction primary text={secret} label="复制密钥" field="secret" desk={desk} />
            <CopyAction
              text={formatConnectionInfo(endpoint, secret)}
              label="复制连接信息"
              field="connection"
              desk={desk}
              done={t('已复制地址和密钥')}
            />
          </div>
        </div>
      )}
      {revealed.status === 'error' &&
        (isSecretNotRecoverable(revealed.error) ? (
          <StateBlock
            icon={<KeyRound size={24} className="qc-icon" />}
            title={t('这把 Key 创建较早，服务端没有保存可显示的密钥')}
            hint={t('轮换后即可随时查看新密钥')}
            action={
              <Button
                variant="primary"
                small
                onClick={() => {
                  onClose()
                  onRotate(apiKey)
                }}
              >
                {t('去轮换')}
              </Button>
            }
          />
        ) : (
          <ErrorState error={revealed.error} onRetry={revealed.reload} />
        ))}
    </Sheet>
  )
}
