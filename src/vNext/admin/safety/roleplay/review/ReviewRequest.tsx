import type { LoreEntry, PublishRequest } from '../../../../core/api/types'
import { useI18n } from '../../../../core/i18n/LanguageProvider'
import { Chip } from '../../../../shell/kit/ui'
import { deviceTime } from '../localTime'
import { highlightReviewSpans } from './highlightReviewSpans'

const TEXTS = [
  { field: 'intro', label: '简介', textOf: ({ intro }: PublishRequest) => intro },
  { field: 'tags', label: '标签', textOf: ({ tags }: PublishRequest) => tags.join(' ') },
  { field: 'scenario', label: '场景设定', textOf: ({ scenario }: PublishRequest) => scenario },
  { field: 'firstMes', label: '开场白', textOf: ({ firstMes }: PublishRequest) => firstMes },
  { field: 'scriptText', label: '剧本正文', textOf: ({ scriptText }: PublishRequest) => scriptText },
] as const

/** Everything that the reviewer has to read. */
export function ReviewRequest({ request }: { readonly request: PublishRequest }) {
  const { t } = useI18n()
  const { content, user, createdAt, review, lore = [] } = request
  const facts = [
    t('{label}：{value}', { label: t('作者'), value: user.displayName || user.email || user.id }),
    `${content?.wordCount ?? 0} ${t('字')}`,
    deviceTime(createdAt),
  ]
  return (
    <article className="qc-card qc-review-script">
      <header>
        <b>{content?.name ?? t('（内容已删除）')}</b>
        {review?.action === 'block' && <Chip tone="danger">{t('机审含硬拦命中')}</Chip>}
        {review?.action === 'flag' && <Chip tone="warn">{t('机审有留痕命中')}</Chip>}
        <p>{facts.join(' · ')}</p>
      </header>
      {TEXTS.map(({ field, label, textOf }) => {
        const text = textOf(request)
        return (
          text && (
            <section key={field}>
              <h3>{t(label)}</h3>
              {highlightReviewSpans({ text, review, field })}
            </section>
          )
        )
      })}
      {lore.length > 0 && (
        <section>
          <h3>{t('世界书（{n} 条，随卡注入玩家会话）', { n: lore.length })}</h3>
          {lore.map((entry, index) => (
            <ReviewLore key={entry.id} entry={entry} index={index} review={review} />
          ))}
        </section>
      )}
    </article>
  )
}

interface ReviewLoreProps extends Pick<PublishRequest, 'review'> {
  readonly entry: LoreEntry
  readonly index: number
}

function ReviewLore({ entry: { name, content, keywords, enabled }, index, review }: ReviewLoreProps) {
  const { t } = useI18n()
  const field = `lore.${index}`
  return (
    <div className="qc-review-lore">
      <h4>
        {t('{label}：{value}', { label: t('条目 {i}', { i: index + 1 }), value: '' })}
        <b>{highlightReviewSpans({ text: name, review, field: `${field}.name`, inline: true })}</b>
        {!enabled && <Chip tone="neutral">{t('已禁用（作者可随时启用）')}</Chip>}
      </h4>
      {highlightReviewSpans({ text: content, review, field: `${field}.content` })}
      {keywords.length > 0 && (
        <p>
          {t('{label}：{value}', { label: t('触发词'), value: '' })}
          {highlightReviewSpans({
            text: keywords.join(' '),
            review,
            field: `${field}.keywords`,
            inline: true,
          })}
        </p>
      )}
    </div>
  )
}
