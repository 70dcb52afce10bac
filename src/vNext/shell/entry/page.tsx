import { createRoot } from 'react-dom/client'
import { languageReady } from '../../core/i18n/translate'
import { surviveTranslation } from '../../core/i18n/translatedPage'
import { LazyPart, lazyPart } from '../kit/ui/LazyPart'
import { RootErrorBoundary } from './RootErrorBoundary'
import { StartOffline } from './StartOffline'

// The texts of the start language travel beside the application, so that nothing shows in the wrong one.
const Application = lazyPart(async () => {
  const [application] = await Promise.all([import('../root/VNextRoot'), languageReady])
  return application
}, 'VNextRoot')

/** Shows the application, once it is there. */
export async function showPage(container: HTMLElement): Promise<void> {
  surviveTranslation()
  const root = createRoot(container)
  await Application.preload().catch(() => {
    // The part below asks once more, and deals with the failure.
  })
  root.render(
    <RootErrorBoundary>
      <LazyPart source={Application} offline={retry => <StartOffline onRetry={retry} />} />
    </RootErrorBoundary>,
  )
}
