import type { ModeratedVideo } from '../../../../core/api/types'
import { useI18n } from '../../../../core/i18n/LanguageProvider'
import { Chip } from '../../../../shell/kit/ui'
import { videoStatusOf } from './videoJobs'

export function VideoStatusChip({ status }: Pick<ModeratedVideo, 'status'>) {
  const { t } = useI18n()
  const { label, tone } = videoStatusOf(status)
  return <Chip tone={tone}>{t(label)}</Chip>
}
