import { useI18n } from '../../../core/i18n/LanguageProvider'
import { Button, ListEnd, PageHeader, Screen } from '../../kit/ui'
import { SettingsRows } from './SettingsRows'
import { Tile } from './Tile'

export function PageSample() {
  const { t } = useI18n()
  return (
    <Tile title="Screen · PageHeader">
      <div className="kit-screen">
        <Screen
          header={
            <PageHeader
              title={t('账号与安全')}
              back="/me"
              actions={
                <Button small variant="primary">
                  {t('保存')}
                </Button>
              }
            />
          }
        >
          <SettingsRows />
          <ListEnd />
        </Screen>
      </div>
    </Tile>
  )
}
