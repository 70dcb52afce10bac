/*
 * Draws the two dialogs of a status switch from the state that the caller passes in, and keeps
 * none itself. The first is open while a model is being considered and sends yes or no back
 * through `answer`; the second follows the price guard and is worded after the switch that was
 * refused. Both take title and button from SWITCH_TEXTS.
 */
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { ConfirmDialog } from '../../../shell/kit/ui'
import { PriceGuardDialog } from '../../shared/priceGuard'
import { SWITCH_TEXTS, type SwitchTarget, switchTarget, switchWarning } from './statusSwitch'
import type { StatusSwitching } from './useStatusSwitch'

/** What is asked before a model goes on the shelf or off it, and when the backend finds its prices too low. */
export function StatusSwitchDialogs({ switching }: { readonly switching: StatusSwitching }) {
  const { t } = useI18n()
  const { considered, refused, guard } = switching
  const title = (status: SwitchTarget, name: string) => t(SWITCH_TEXTS[status].title, { name })
  // Both dialogs are rendered even with nothing to ask, so these fallbacks keep the lookups in
  // SWITCH_TEXTS valid.
  const target = considered ? switchTarget(considered) : 'offline'
  const stopped = refused?.status ?? 'available'
  return (
    <>
      <ConfirmDialog
        open={considered !== null}
        title={title(target, considered?.displayName ?? '')}
        message={(considered && switchWarning(considered)) ?? ''}
        confirmText={SWITCH_TEXTS[target].action}
        danger={target === 'offline'}
        onConfirm={() => switching.answer(true)}
        onCancel={() => switching.answer(false)}
      />
      <PriceGuardDialog
        guard={guard}
        title={title(stopped, refused?.model.displayName ?? '')}
        confirmText={SWITCH_TEXTS[stopped].action}
        busy={switching.busy}
      />
    </>
  )
}
