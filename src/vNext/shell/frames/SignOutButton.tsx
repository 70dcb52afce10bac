import { useI18n } from '../../core/i18n/LanguageProvider'
import { Button } from '../kit/ui/buttons'
import { SignOut } from '../kit/ui/SignOut'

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
