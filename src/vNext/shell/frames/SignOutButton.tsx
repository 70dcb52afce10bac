import { useI18n } from '../../core/i18n/LanguageProvider'
import { Button } from '../ui/buttons'
import { SignOut } from '../ui/SignOut'

export function SignOutButton() {
  const { t } = useI18n()
  return (
    <SignOut>
      {ask => (
        <Button variant="text" small onClick={ask}>
          {t('退出')}
        </Button>
      )}
    </SignOut>
  )
}
