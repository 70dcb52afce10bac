import { Sprout } from 'lucide-react'
import { useState, useSyncExternalStore } from 'react'
import type { QichuanApi } from '../../core/api/QichuanApi'
import { useApi, useSession } from '../../core/contexts'
import { API_ERROR_CODES, isApiError } from '../../core/errors'
import { isTeenMode, setTeenMode, subscribeTeenMode } from '../../core/flags/teenMode'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { translate } from '../../core/i18n/translate'
import { onlyReading } from '../../shell/kit/data/doubt'
import { useAction } from '../../shell/kit/data/useAction'
import { ConfirmDialog, RowButton } from '../../shell/kit/ui'

const QUESTIONS = {
  on: {
    title: '开启青少年模式？',
    message: '开启后会隐藏角色空间、剧本馆、玄学馆等内容，本设备不使用或整理记忆，并关闭账号的记忆开关。',
    confirm: '开启',
  },
  off: {
    title: '关闭青少年模式？',
    message: '关闭后，角色空间、剧本馆、玄学馆等内容会重新出现。记忆保持关闭，可在记忆页自行开启。',
    confirm: '关闭',
  },
} as const

/** Teen mode holds for this user on this device. */
export function TeenModeRow() {
  const { t } = useI18n()
  const api = useApi()
  const userId = useSession().user?.id
  const isOn = useSyncExternalStore(subscribeTeenMode, () => isTeenMode(userId))
  /** What the open dialog asks about; the mode may change under it in another tab. */
  const [asked, setAsked] = useState<keyof typeof QUESTIONS | null>(null)
  const question = QUESTIONS[asked ?? 'on']

  const change = useAction({
    send: (on: boolean) => confirmTeenModeChange(api, userId, on),
    onDone: () => setAsked(null),
    inline: true,
  })
  const ask = () => {
    change.clearError()
    setAsked(isOn ? 'off' : 'on')
  }

  return (
    <>
      <RowButton
        icon={<Sprout size={19} className="qc-icon" />}
        end={t(isOn ? '已开启' : '未开启')}
        onClick={ask}
      >
        {t('青少年模式')}
      </RowButton>
      <ConfirmDialog
        open={asked !== null}
        title={t(question.title)}
        message={
          change.error
            ? t('设置未完成，请重试：{error}', { error: change.error.message })
            : t(question.message)
        }
        confirmText={question.confirm}
        pending={change.busy}
        onConfirm={() => change.run(asked === 'on')}
        onCancel={() => setAsked(null)}
      />
    </>
  )
}

/** Memory goes off on the server first, so that no other device goes on with it. */
async function confirmTeenModeChange(api: QichuanApi, userId: string | undefined, on: boolean) {
  if (!userId) return
  if (on) {
    // Without an answer the mode stays off, whatever became of the memory: nobody is to think it may be on.
    const memoryOff = onlyReading(api.memories.setSettings({ enabled: false, auto: false }))
    await memoryOff.catch(ignoreMissingService)
  }
  setTeenMode(userId, on)
  if (isTeenMode(userId) !== on) throw new Error(translate('无法保存青少年模式设置，请检查本机存储后重试'))
}

function ignoreMissingService(error: unknown) {
  if (!isApiError(error) || error.code !== API_ERROR_CODES.NOT_FOUND) throw error
}
