import type { ErasurePolicy } from '../../core/api/types'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { Card } from '../../shell/kit/ui'

export function ErasurePolicyCard({ policy }: { readonly policy: ErasurePolicy }) {
  const { t } = useI18n()
  return (
    <Card aria-label={t('删除与保留范围')} className="qc-erasure-policy">
      <p>{t(policy.notice)}</p>
      <Scope title={t('将删除')} texts={policy.deleted} />
      <Scope title={t('将保留或按周期清除')} texts={policy.retained} />
    </Card>
  )
}

function Scope({ title, texts }: { readonly title: string; readonly texts: readonly string[] }) {
  const { t } = useI18n()
  return (
    <section>
      <h2>{title}</h2>
      <ul>
        {texts.map(text => (
          <li key={text}>{t(text)}</li>
        ))}
      </ul>
    </section>
  )
}
