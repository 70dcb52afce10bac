import type { AdminModel, ConditionalImageRoute } from '../../../core/api/types'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { PRICE_SEPARATOR } from '../../../shell/kit/models'
import { maintenanceSource } from '../rules/shelfStatus'

/** Who took a model off for maintenance, and when. */
export function MaintenanceSourceChip({ m }: { readonly m: AdminModel }) {
  const { t } = useI18n()
  const source = maintenanceSource(m)
  if (!source) return null
  const { chip, label, ago, title } = source
  return (
    <span className={chip} title={t(title)}>
      {t(label)}
      {PRICE_SEPARATOR}
      {t(ago.key, ago.vars)}
    </span>
  )
}

/** The only kind of request that the note below describes. */
const isPlainImageRoute = (route: ConditionalImageRoute): boolean =>
  route.size === '1024x1024' &&
  route.imageCount === 1 &&
  !route.referenceImages &&
  route.protocol === 'images/generations' &&
  route.fallbackPolicy === 'explicit_pre_generation_rejection'

interface ImageRouteNoteProps {
  readonly route?: ConditionalImageRoute | null | undefined
}

/** Says that plain pictures of one size go another way than all others. */
export function ImageRouteNote({ route }: ImageRouteNoteProps) {
  const { t } = useI18n()
  if (!route || !isPlainImageRoute(route)) return null
  const text = t(
    route.fallbackEnabled
      ? '基础1024单张纯文：{primary}优先，明确拒收才转{fallback}；其他规格沿用原路由'
      : '基础1024单张纯文：{primary}优先，{fallback}备用已关闭；其他规格沿用原路由',
    { primary: route.primarySupplier, fallback: route.fallbackSupplier ?? '' },
  )
  return (
    <small className="qc-model-route" title={text}>
      {text}
    </small>
  )
}
