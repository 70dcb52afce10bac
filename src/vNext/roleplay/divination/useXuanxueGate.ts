import type { RoleplayStatus } from '../../core/api/types'
import { isTeenMode } from '../../core/flags/teenMode'
import { useI18n } from '../../core/i18n/LanguageProvider'
import type { AsyncResourceState } from '../../shell/kit/data/useAsyncResource'

type XuanxueGate =
  | { readonly kind: 'blocked'; readonly title: string; readonly hint: string }
  | { readonly kind: 'loading' }
  | { readonly kind: 'ok'; readonly gate: RoleplayStatus }

/** Who may come in. Teen mode closes the hall whatever the backend says, and before it says anything. */
export function useXuanxueGate(
  { data: gate }: AsyncResourceState<RoleplayStatus>,
  userId: string | undefined,
): XuanxueGate {
  const { t } = useI18n()
  if (isTeenMode(userId)) {
    return {
      kind: 'blocked',
      title: t('青少年模式已开启'),
      hint: t('玄学馆在青少年模式下不可用，可在「我的 → 青少年模式」关闭'),
    }
  }
  if (!gate) return { kind: 'loading' }
  if (gate.enabled && gate.scriptsEnabled) return { kind: 'ok', gate }
  return { kind: 'blocked', title: t('玄学馆尚未开放'), hint: t('敬请期待') }
}
