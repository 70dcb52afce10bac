import { useI18n } from '../../../core/i18n/LanguageProvider'
import { Button, Card, ErrorState, ListEnd, Skeleton, StateBlock } from '../../kit/ui'
import { Tile } from './Tile'

export function States() {
  const { t } = useI18n()
  return (
    <Tile title="StateBlock · ErrorState · Skeleton · ListEnd">
      <Card flush>
        <StateBlock
          title={t('还没有会话')}
          hint={t('一个账号，装下你需要的所有模型')}
          action={
            <Button small variant="primary">
              {t('新对话')}
            </Button>
          }
        />
      </Card>
      <Card flush>
        <ErrorState error={new Error(t('服务暂时不可用，请稍后重试'))} onRetry={() => {}} />
      </Card>
      <Skeleton height={36} radius={8} />
      <Skeleton height={36} radius={8} width="82%" />
      <Skeleton height={36} radius={8} width="64%" />
      <ListEnd count={12_345} />
    </Tile>
  )
}
