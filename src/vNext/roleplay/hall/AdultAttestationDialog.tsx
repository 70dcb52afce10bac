import { useState } from 'react'
import { useApi } from '../../core/contexts'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { useAction } from '../../shell/kit/data/useAction'
import { BusyButton, Checkbox, Sheet } from '../../shell/kit/ui'
import './attestation.css'

interface AdultAttestationDialogProps {
  readonly open: boolean
  readonly onClose: () => void
  readonly onDone: (attestedAt: string) => void
}

export function AdultAttestationDialog({ open, onClose, onDone }: AdultAttestationDialogProps) {
  const { t } = useI18n()
  const api = useApi()
  const attest = useAction({
    send: () => api.roleplay.attest(),
    onDone: ({ attestedAt }) => onDone(attestedAt),
    isRepeatable: true,
  })
  return (
    <Sheet open={open} onClose={onClose} title={t('进入前的确认')}>
      <Confirmation busy={attest.busy} onConfirm={() => attest.run()} />
    </Sheet>
  )
}

/** Lives as long as the sheet is open, so that the box is clear each time. */
function Confirmation({ busy, onConfirm }: { readonly busy: boolean; readonly onConfirm: () => void }) {
  const { t } = useI18n()
  const [agreed, setAgreed] = useState(false)
  return (
    <div className="rp-attest">
      <p>{t('角色空间提供虚拟角色扮演对话。所有角色与剧情均为 AI 生成的虚构内容，不代表真实人物与事件。')}</p>
      <Checkbox checked={agreed} onChange={setAgreed}>
        {t('我已满 18 周岁，并知悉以上内容由 AI 生成')}
      </Checkbox>
      <BusyButton
        variant="primary"
        block
        busy={busy}
        busyText={t('确认中…')}
        disabled={!agreed}
        onClick={onConfirm}
      >
        {t('确认进入')}
      </BusyButton>
    </div>
  )
}
