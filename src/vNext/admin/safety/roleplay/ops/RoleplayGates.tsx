import { useState } from 'react'
import type { RoleplaySettings } from '../../../../core/api/types'
import { useApi } from '../../../../core/contexts'
import { useI18n } from '../../../../core/i18n/LanguageProvider'
import { useAction } from '../../../../shell/kit/data/useAction'
import { useLocalChanges } from '../../../../shell/kit/data/useLocalChanges'
import { Card, ConfirmDialog, classes, useToast } from '../../../../shell/kit/ui'
import './gates.css'
import { type GateTurn, gateQuestion, ROLEPLAY_GATES } from './gates'

interface RoleplayGatesProps {
  readonly settings: RoleplaySettings
  readonly onTurned: () => void
}

/** Four sluices on one river: water runs as far as the first closed one. */
export function RoleplayGates({ settings, onTurned }: RoleplayGatesProps) {
  const { t } = useI18n()
  const api = useApi()
  const toast = useToast()
  const [asked, setAsked] = useState<GateTurn | null>(null)
  const [gates = settings, change] = useLocalChanges(settings)
  const turn = useAction({
    send: ({ field, opens }: GateTurn) => api.admin.updateRoleplaySettings({ [field]: opens }),
    onDone: (answer, { opens }) => {
      setAsked(null)
      change(() => answer)
      toast(t(opens ? '已开闸' : '已关闸'))
      onTurned()
    },
    onFail: () => {
      setAsked(null)
      return false
    },
  })
  const question = asked && gateQuestion(asked)
  const firstClosed = ROLEPLAY_GATES.findIndex(({ field }) => !gates[field])

  return (
    <Card flush title={t('四层闸门（递进开：总闸 → 剧本馆 → 用户上传 → 申请上架）')}>
      <div className="qc-gates">
        {ROLEPLAY_GATES.map(({ field, label }, place) => {
          const isOpen = gates[field]
          const isDry = firstClosed >= 0 && place > firstClosed
          return (
            <button
              key={field}
              type="button"
              className={classes('qc-gate', isOpen && 'is-on', isDry && 'is-dry')}
              aria-pressed={isOpen}
              disabled={turn.busy}
              onClick={() => setAsked({ field, opens: !isOpen })}
            >
              <Sluice isOpen={isOpen} />
              <b>{t(label)}</b>
              <span>{t(isOpen ? '开' : '关')}</span>
            </button>
          )
        })}
      </div>
      <p className="qc-admin-note">
        {t('总闸默认关（施工完停放）：备案落定、老板拍板后再开。翻键实时生效，不用发版。')}
      </p>
      <ConfirmDialog
        open={question !== null}
        title={question ? t(question.title) : ''}
        message={question ? t(question.message) : ''}
        confirmText={question?.confirmText ?? ''}
        danger={question?.danger ?? false}
        pending={turn.busy}
        onConfirm={() => asked && turn.run(asked)}
        onCancel={() => setAsked(null)}
      />
    </Card>
  )
}

function Sluice({ isOpen }: { readonly isOpen: boolean }) {
  return (
    <svg className="qc-sluice" width="30" height="30" viewBox="0 0 30 30" aria-hidden="true">
      <path d="M6 5v21M24 5v21M3 5h24" />
      <rect x="9" y={isOpen ? 7.5 : 12} width="12" height={isOpen ? 5 : 13.5} rx="1" />
      {isOpen && (
        <path
          className="qc-sluice-water"
          d="M0 18.5q3.75-2 7.5 0t7.5 0 7.5 0 7.5 0M0 23q3.75-2 7.5 0t7.5 0 7.5 0 7.5 0"
        />
      )}
    </svg>
  )
}
