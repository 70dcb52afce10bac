import { useState } from 'react'
import type { ModelGroupView } from '../../core/api/types'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { formatMultiplierShort } from '../../shell/kit/format'
import { Button, classes, Spinner } from '../../shell/kit/ui'
import { useChat, useChatActions } from '../state/chatState'
import { groupSwitchDecision, PLAIN_MULTIPLIER } from './pickerRules'

const radio = (isChecked: boolean) => ({ role: 'radio', 'aria-checked': isChecked })

/** The price groups; a dearer one is asked about first. */
export function GroupBar() {
  const { t } = useI18n()
  const groups = useChat(state => state.groups)
  const activeGroupId = useChat(state => state.activeGroupId)
  const switchingGroupId = useChat(state => state.switchingGroupId)
  const { pickGroup } = useChatActions()
  const [pending, setPending] = useState<ModelGroupView | null>(null)
  if (!groups || groups.length < 2) return null

  const active = groups.find(group => group.id === activeGroupId)
  const isSwitching = switchingGroupId !== null
  const choose = (group: ModelGroupView) => {
    const decision = groupSwitchDecision(group, active, activeGroupId, switchingGroupId)
    if (decision === 'confirm') setPending(group)
    if (decision === 'apply') apply(group)
  }
  const apply = (group: ModelGroupView) => {
    setPending(null)
    pickGroup(group.id)
  }

  return (
    <>
      <div className="qc-mp-groups">
        <div role="radiogroup" aria-label={t('模型分组')}>
          {groups.map(group => (
            <button
              key={group.id}
              type="button"
              className={classes('qc-choice', group.id === activeGroupId && 'is-active')}
              {...radio(group.id === activeGroupId)}
              aria-busy={group.id === switchingGroupId}
              disabled={isSwitching}
              onClick={() => choose(group)}
            >
              {group.id === switchingGroupId && <Spinner size={12} />}
              {t(group.name)}
              {group.multiplierMicros !== PLAIN_MULTIPLIER && (
                <small>{formatMultiplierShort(group.multiplierMicros)}</small>
              )}
            </button>
          ))}
        </div>
        {isSwitching && <span role="status">{t('正在切换计费档位…')}</span>}
        {!isSwitching && !pending && active?.description && <span>{t(active.description)}</span>}
      </div>
      {!isSwitching && pending && (
        <div className="qc-mp-confirm" role="alert">
          <p>
            {t('切到「{name}」后，本次对话之后的每条消息都按公开价的 {mult} 计费。确认切换？', {
              name: t(pending.name),
              mult: formatMultiplierShort(pending.multiplierMicros),
            })}
          </p>
          <Button small variant="ghost" onClick={() => setPending(null)}>
            {t('取消')}
          </Button>
          <Button small variant="primary" onClick={() => apply(pending)}>
            {t('确认切换')}
          </Button>
        </div>
      )}
    </>
  )
}
