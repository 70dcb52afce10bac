import { createRoot } from 'react-dom/client'
import { ApiContext, SessionContext } from '../../core/contexts'
import { demoAuthResult, demoUser } from '../../core/demo/session'
import { LanguageProvider } from '../../core/i18n/LanguageProvider'
import { loadConsoleTexts } from '../../core/i18n/translate'
import { createMemorySessionStore } from '../../core/session/memory'
import { AppearanceProvider } from '../kit/theme/appearance'
import { ThemeContext, useThemeModeState } from '../kit/theme/theme'
import { ToastProvider } from '../kit/ui'
import '../kit/styles/tokens.css'
import '../kit/styles/base.css'
import './kitPage.css'
import { Buttons } from './kit/Buttons'
import { Choices } from './kit/Choices'
import { Colours } from './kit/Colours'
import { createExampleApi } from './kit/exampleApi'
import { Fields } from './kit/Fields'
import { Figures } from './kit/Figures'
import { KitSettings, KitTop } from './kit/KitHeader'
import { Lists } from './kit/Lists'
import { Marks } from './kit/Marks'
import { Notices } from './kit/Notices'
import { PageBlocks } from './kit/PageBlocks'
import { PagedExample } from './kit/PagedExample'
import { PageSample } from './kit/PageSample'
import { Popups } from './kit/Popups'
import { States } from './kit/States'
import { Surfaces } from './kit/Surfaces'
import { Tile } from './kit/Tile'

/** Every component of the kit, in the order of the page. */
function Kit() {
  return (
    <main className="kit">
      <KitTop />
      <KitSettings />
      <div className="kit-columns">
        <Colours />
        <Buttons />
        <Fields />
        <Choices />
        <Marks />
        <Notices />
        <States />
        <PageBlocks />
        <Surfaces />
        <Popups />
        <Lists />
        <Figures />
        <PageSample />
      </div>
      <Tile title="usePages · useAction · PagedTable · DataTable · ListFoot · Dialog">
        <PagedExample />
      </Tile>
    </main>
  )
}

const api = createExampleApi()
const session = { user: demoUser, store: createMemorySessionStore(demoAuthResult) }

function KitPage() {
  const theme = useThemeModeState()
  return (
    <LanguageProvider>
      <ApiContext value={api}>
        <SessionContext value={session}>
          <ThemeContext value={theme}>
            <AppearanceProvider userId={null} theme={theme.resolved}>
              <ToastProvider>
                <Kit />
              </ToastProvider>
            </AppearanceProvider>
          </ThemeContext>
        </SessionContext>
      </ApiContext>
    </LanguageProvider>
  )
}

const container = document.getElementById('root')
if (container) loadConsoleTexts().then(() => createRoot(container).render(<KitPage />))
