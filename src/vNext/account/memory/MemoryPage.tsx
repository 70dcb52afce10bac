import { useEffect } from 'react'
import { useSession } from '../../core/contexts'
import { isTeenMode } from '../../core/flags/teenMode'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { dismissFeatureSpotlight } from '../../shell/kit/guides/marks'
import {
  Banner,
  ErrorState,
  PageHeader,
  Screen,
  Skeleton,
  StaleDataNotice,
  StateBlock,
} from '../../shell/kit/ui'
import { MemoryItems } from './MemoryItems'
import { MemorySwitches } from './MemorySwitches'
import { useMemories } from './useMemories'
import './memory.css'

/** What the assistant keeps in mind about the user, and whether it may. */
export function MemoryPage() {
  const { t } = useI18n()
  const userId = useSession().user?.id
  const memories = useMemories()
  const { state, list, change } = memories
  const isTeen = isTeenMode(userId)
  useEffect(() => dismissFeatureSpotlight('memory', userId), [userId])

  return (
    <Screen header={<PageHeader title={t('记忆')} back="/me" />} split>
      <div className="qc-stack">
        <p className="qc-memory-lead">
          {t(
            '栖川会把你说过的稳定信息记在这里：称呼、职业、常用语言、偏好。以后每次聊天先看一眼再回答，你随时能改能删。',
          )}
        </p>
        {isTeen && (
          <Banner>{t('青少年模式已开启，本设备不使用或整理记忆；关闭此模式后才能重新开启记忆。')}</Banner>
        )}
        {list && <MemorySwitches list={list} isTeen={isTeen} onChange={change} />}
        {list === undefined && state.status !== 'error' && <Skeleton height={162} radius={16} />}
      </div>
      <div className="qc-stack">
        {list === undefined && state.status === 'error' && (
          <ErrorState error={state.error} onRetry={state.reload} />
        )}
        {list === undefined && state.status !== 'error' && <Skeleton height={240} radius={16} />}
        {list === null && state.status !== 'loading' && (
          <StateBlock title={t('当前版本还没有记忆功能')} hint={t('更新 App 后再来')} />
        )}
        {list && (
          <>
            <StaleDataNotice state={state} />
            <MemoryItems list={list} onChange={change} />
          </>
        )}
      </div>
    </Screen>
  )
}
