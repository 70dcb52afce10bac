import { Pencil, Plus, Trash2 } from 'lucide-react'
import { useState } from 'react'
import type { UpstreamBalance } from '../../../core/api/types'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { Button, ConfirmDialog, Dialog, IconButton } from '../../../shell/kit/ui'
import { BalancesUnread } from './BalancesUnread'
import { findBalanceKind } from './balanceKinds'
import type { UpstreamBalances } from './useUpstreamBalances'

interface BalanceManagerProps {
  readonly open: boolean
  readonly balances: UpstreamBalances
  readonly onAdd: () => void
  readonly onEdit: (source: UpstreamBalance) => void
  readonly onClose: () => void
}

/** The registered sources, to be added, changed and deleted. */
export function BalanceManager({ open, balances, onAdd, onEdit, onClose }: BalanceManagerProps) {
  const { t } = useI18n()
  const { sources, load, remove } = balances
  const [wantedId, setWantedId] = useState<string | null>(null)
  // The question ends by itself once its source is gone.
  const wanted = sources?.find(({ id }) => id === wantedId)
  return (
    <>
      <Dialog
        open={open}
        onClose={onClose}
        title={t('管理上游余额源')}
        className="is-editor"
        footer={
          <Button variant="primary" block onClick={onAdd}>
            <Plus size={16} className="qc-icon" />
            {t('添加上游账户')}
          </Button>
        }
      >
        {!sources && <BalancesUnread load={load} />}
        <ul className="qc-upstream-sources">
          {sources?.map(source => (
            <li key={source.id}>
              <div>
                <b>{source.name}</b>
                <small>
                  {t(findBalanceKind(source.kind)?.label ?? source.kind)}
                  {source.hasCredential &&
                    ` · ${t('密钥尾号 {suffix}', { suffix: source.credentialSuffix ?? '????' })}`}
                </small>
              </div>
              <IconButton small label={t('编辑')} onClick={() => onEdit(source)}>
                <Pencil size={16} className="qc-icon" />
              </IconButton>
              <IconButton
                small
                label={t('删除')}
                className="is-danger"
                onClick={() => setWantedId(source.id)}
              >
                <Trash2 size={16} className="qc-icon" />
              </IconButton>
            </li>
          ))}
        </ul>
      </Dialog>
      <ConfirmDialog
        open={open && wanted !== undefined}
        title={t('删除这个上游账户？')}
        message={t('「{name}」将从看板移除（不影响任何真实上游配置，仅删除本地登记与密文凭据）。', {
          name: wanted?.name ?? '',
        })}
        confirmText="删除"
        danger
        pending={remove.busy}
        onConfirm={() => wanted && remove.run(wanted.id)}
        onCancel={() => setWantedId(null)}
      />
    </>
  )
}
