import { useState } from 'react'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { Button, ConfirmDialog, LeaveGuard, Sheet } from '../../../shell/kit/ui'
import { useSheetSubject } from '../../../shell/kit/ui/modal/useSheetAbout'
import { CopyAction, CopyLine } from '../CopyLine'
import { formatKeyExport, keyEndpoint } from '../keyTexts'
import { SecretBox } from '../SecretBox'
import { useCopyDesk } from '../useCopyDesk'
import './keySheets.css'
import type { NewSecrets, NewSecretsDesk } from './useNewSecrets'

/** Keys just made, in full. Nothing closes it by accident. */
export function NewSecretsSheet({ desk }: { readonly desk: NewSecretsDesk }) {
  const { subject, visit } = useSheetSubject(desk.secrets)
  return (
    subject && (
      <ShownSecrets
        key={visit}
        {...subject}
        open={desk.secrets !== null}
        onSaved={desk.noteSaved}
        onClose={desk.close}
      />
    )
  )
}

interface ShownSecretsProps extends NewSecrets {
  readonly open: boolean
  readonly onSaved: () => void
  readonly onClose: () => void
}

function ShownSecrets({ cameFrom, items, open, onSaved, onClose }: ShownSecretsProps) {
  const { t } = useI18n()
  const secretDesk = useCopyDesk()
  const endpointDesk = useCopyDesk()
  const [isAsking, setIsAsking] = useState(false)
  const isCopied = secretDesk.copiedField !== null
  const [only] = items.length === 1 ? items : []
  const created = only ? t('Key 已创建') : t('已创建 {n} 把 Key', { n: items.length })
  const question = {
    title: t('还没复制密钥'),
    message: t('还没复制。密钥之后也能在列表里查看，确定关闭？'),
    confirmText: '仍然关闭',
  }
  return (
    <>
      <Sheet
        open={open}
        onClose={onClose}
        title={cameFrom === 'rotation' ? t('Key 已轮换') : created}
        dismissible={false}
        footnote={t('密钥之后也可以在列表里随时查看，请妥善保管，不要发给他人')}
      >
        <div className="qc-keysecret">
          <div className="qc-keysecret-list">
            {items.map(({ id, name, secret }) => (
              <SecretBox key={id} name={only ? undefined : name} secret={secret} />
            ))}
          </div>
          <p className="qc-hint">{t('请复制并妥善保管；之后可在列表中重新查看')}</p>
          <CopyLine text={keyEndpoint()} label="复制接入地址" field="endpoint" desk={endpointDesk} />
          <div className="qc-keysecret-do">
            <CopyAction
              primary
              text={only ? only.secret : formatKeyExport(items)}
              label={only ? '复制密钥' : '复制全部（名称+密钥）'}
              field="secrets"
              desk={secretDesk}
              done={only ? undefined : t('已复制 {n} 把', { n: items.length })}
              onCopied={onSaved}
            />
            <Button variant="ghost" onClick={() => (isCopied ? onClose() : setIsAsking(true))}>
              {t('我已保存，关闭')}
            </Button>
          </div>
        </div>
      </Sheet>
      <ConfirmDialog
        {...question}
        danger
        open={open && isAsking}
        onConfirm={onClose}
        onCancel={() => setIsAsking(false)}
      />
      <LeaveGuard {...question} held={open && !isCopied} onLeave={onClose} />
    </>
  )
}
