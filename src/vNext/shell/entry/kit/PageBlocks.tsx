import { useI18n } from '../../../core/i18n/LanguageProvider'
import { BlockLoadError, Card, ListSkeleton, SignInWall } from '../../kit/ui'
import { Tile } from './Tile'

export function PageBlocks() {
  const { t } = useI18n()
  return (
    <Tile title="SignInWall · ListSkeleton · BlockLoadError">
      <Card flush>
        <SignInWall what={t('模型榜单')} path="/leaderboard" />
      </Card>
      <ListSkeleton />
      <Card flush>
        <BlockLoadError />
      </Card>
    </Tile>
  )
}
