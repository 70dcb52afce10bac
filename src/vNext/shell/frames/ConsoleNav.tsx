import { useSession } from '../../core/contexts'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { useRoleplayEnabled } from '../../roleplay/roleplayEnabled'
import { spotlightFeatureForPath } from '../kit/guides/marks'
import { ThemeSwitch } from '../kit/theme/ThemeSwitch'
import { ConsoleBrand } from '../kit/ui/ConsoleBrand'
import { classes } from '../kit/ui/classes'
import { AppGlyph } from '../kit/ui/marks'
import { ReplacingLink } from '../kit/ui/ReplacingLink'
import { SpotlightDot } from '../kit/ui/SpotlightDot'
import { CONSOLE_NAV_ALIASES, type ConsoleEntry, consoleNavGroups } from './consoleEntries'
import { SignOutButton } from './SignOutButton'

/** The console's side column; `active` is the path of the entry to light. */
export function ConsoleNav({ active }: { readonly active: string }) {
  const { t } = useI18n()
  const { user } = useSession()
  const hasRoleplay = useRoleplayEnabled()
  const isStaff = user?.role === 'admin' || user?.role === 'operator'
  const activePath = CONSOLE_NAV_ALIASES[active] ?? active

  return (
    <aside className="qc-console-side">
      <ConsoleBrand part={t('控制台')} />

      <nav className="qc-console-nav" aria-label={t('控制台导航')}>
        {consoleNavGroups({ isStaff, hasRoleplay }).map(group => (
          <div key={group.label} className="qc-console-group">
            <h2>{t(group.label)}</h2>
            {group.entries.map(entry => (
              <ConsoleNavItem key={entry.path} entry={entry} isActive={entry.path === activePath} />
            ))}
          </div>
        ))}
      </nav>

      <div className="qc-console-foot">
        {import.meta.env.DEV && <small className="qc-console-build">dev</small>}
        <ThemeSwitch compact />
        <div className="qc-console-user">
          <span className="qc-avatar is-night" aria-hidden="true">
            <AppGlyph size={16} dot="gold" />
          </span>
          <div>
            <b className="qc-ellipsis">{user?.displayName}</b>
            <small className="qc-ellipsis">{user?.email}</small>
          </div>
          <SignOutButton />
        </div>
      </div>
    </aside>
  )
}

function ConsoleNavItem({ entry, isActive }: { readonly entry: ConsoleEntry; readonly isActive: boolean }) {
  const { t } = useI18n()
  const feature = spotlightFeatureForPath(entry.path)
  return (
    // Back leads out of the console, not through all the sections one has looked at.
    <ReplacingLink
      className={classes('qc-console-navitem', isActive && 'is-active')}
      aria-current={isActive ? 'page' : undefined}
      to={entry.path}
    >
      <entry.icon size={17} className="qc-icon" />
      <span className="qc-ellipsis">{t(entry.label)}</span>
      {feature && <SpotlightDot feature={feature} />}
    </ReplacingLink>
  )
}
