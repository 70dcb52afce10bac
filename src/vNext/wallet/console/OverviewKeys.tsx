/*
 * Lists the first keys with their shortened text, last use and status, above a link to the keys
 * page. With no keys at all, a StateBlock with a link to the same page takes the place of both.
 * Nothing is fetched or sorted here.
 */
import { KeyRound, Plus } from 'lucide-react'
import type { ApiKey } from '../../core/api/types'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { formatDateTime } from '../../shell/kit/format'
import { routeHref } from '../../shell/kit/routing/route'
import { buttonClass, StateBlock } from '../../shell/kit/ui'
import { apiKeyDisplayStatus } from '../keys/keyStates'
import { KeyStatus } from './ConsoleStatus'
import './overviewKeys.css'

/**
 * The cut keeps the caller's order, so whoever sorts the list decides which two keys are seen. A
 * single key gives a single row.
 */
const SHOWN_KEYS = 2

/** The first keys of the list, and the way to a new one. */
export function OverviewKeys({ keys }: { keys: readonly ApiKey[] }) {
  const { t } = useI18n()
  // An empty array reads as "no keys yet", so a list that is still loading must not be passed as
  // one.
  if (keys.length === 0) {
    return (
      <StateBlock
        title={t('还没有 API 密钥')}
        hint={t('创建密钥后即可在你自己的工具里调用平台模型')}
        action={
          <a className={buttonClass({ variant: 'ghost', small: true })} href={routeHref('/keys')}>
            {t('创建密钥')}
          </a>
        }
      />
    )
  }
  return (
    <>
      <ul>
        {keys.slice(0, SHOWN_KEYS).map(key => (
          <li key={key.id} className="qc-entry">
            <KeyRound size={18} className="qc-icon" />
            <div>
              <b className="qc-ellipsis">{key.name}</b>
              <small className="qc-mono qc-ellipsis">
                {key.prefix} ····{key.suffix}
              </small>
              <small className="qc-ellipsis">
                {key.lastUsedAt
                  ? t('最近使用 {time}', { time: formatDateTime(key.lastUsedAt) })
                  : t('还未使用过')}
              </small>
            </div>
            <KeyStatus status={apiKeyDisplayStatus(key)} />
          </li>
        ))}
      </ul>
      <a className="qc-row qc-console-newkey" href={routeHref('/keys')}>
        <Plus size={18} className="qc-icon" />
        <span className="qc-row-main">{t('创建密钥')}</span>
      </a>
    </>
  )
}
