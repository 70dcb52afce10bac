import { API_ERROR_CODES, isApiError } from '../../../../core/errors'
import { useI18n } from '../../../../core/i18n/LanguageProvider'
import { Card, ConfirmDialog, Loaded, Skeleton, Switch } from '../../../../shell/kit/ui'
import { TermEditorDrawer } from '../terms/TermEditorDrawer'
import { useTermLists } from '../terms/useTermLists'
import { WatchListSection } from '../terms/WatchListSection'
import { questionOf } from './blockQuestions'
import { HardBlockSection } from './HardBlockSection'
import './promptBlock.css'
import { usePromptBlock } from './usePromptBlock'

/** What the filter refuses, and the words that it looks for. */
export function PromptBlockCard() {
  const { t } = useI18n()
  const block = usePromptBlock()
  const { settings, asked } = block
  const terms = useTermLists(settings.reload)
  // The rest of the page works without the switches.
  if (isApiError(settings.error) && settings.error.code === API_ERROR_CODES.FORBIDDEN) return null

  const question = asked && questionOf(asked)
  const category = asked?.category ?? ''
  return (
    <>
      <Card flush className="qc-guard" aria-label={t('提示词拦截')}>
        <Loaded state={settings} skeleton={<Skeleton height={234} narrowHeight={573} radius={16} />}>
          {({ promptBlockEnabled, hardBlockCategories, blockCategories }) => (
            <>
              <header>
                <div>
                  <h2>{t('提示词拦截')}</h2>
                  <p>
                    {t(
                      promptBlockEnabled
                        ? '开启中：命中硬拦词条的文生图/改图/视频请求会被拒绝，用户收到提示。'
                        : '已关闭：命中不再拒绝请求，但照样记进下面的底账（标黄），随时可以开回来。',
                    )}
                  </p>
                </div>
                <Switch
                  label={t('提示词拦截')}
                  checked={promptBlockEnabled}
                  disabled={block.isMasterBusy}
                  onChange={turnOn => block.ask({ category: null, turnOn })}
                />
              </header>
              <HardBlockSection
                categories={blockCategories}
                blocked={hardBlockCategories}
                isBusy={block.isCategoryBusy}
                onSwitch={(category, turnOn) => block.ask({ category, turnOn })}
                terms={terms}
              />
              <WatchListSection terms={terms} />
            </>
          )}
        </Loaded>
      </Card>
      <ConfirmDialog
        open={question !== null}
        title={t(question?.title ?? '', { category: t(category) })}
        message={t(question?.message ?? '')}
        confirmText={question?.confirm ?? ''}
        danger={question?.danger ?? false}
        pending={block.isMasterBusy}
        onConfirm={block.confirm}
        onCancel={block.cancel}
      />
      <TermEditorDrawer terms={terms} />
    </>
  )
}
