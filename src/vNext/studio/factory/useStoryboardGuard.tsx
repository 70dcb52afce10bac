import { type ReactNode, useState } from 'react'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { ConfirmDialog } from '../../shell/kit/ui'
import type { FactoryShot } from './factoryState'

interface StoryboardGuard {
  /** Goes on at once where nothing is lost, else once the user has agreed. */
  readonly ask: (goOn: () => void) => void
  readonly question: ReactNode
}

/** A storyboard is paid for: while shots of it wait to be filmed, it does not go with one careless press. */
export function useStoryboardGuard(shots: readonly FactoryShot[]): StoryboardGuard {
  const { t } = useI18n()
  const [pending, setPending] = useState<{ readonly goOn: () => void } | null>(null)
  return {
    ask(goOn) {
      if (shots.some(({ state }) => state !== 'accepted')) setPending({ goOn })
      else goOn()
    },
    question: (
      <ConfirmDialog
        open={pending !== null}
        title={t('放弃这份分镜？')}
        message={t('它已经付过费，还有镜头没拍；放弃后找不回来。')}
        confirmText="放弃分镜"
        danger
        onConfirm={() => {
          setPending(null)
          pending?.goOn()
        }}
        onCancel={() => setPending(null)}
      />
    ),
  }
}
