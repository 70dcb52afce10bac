import { useId } from 'react'
import type { UpstreamModels } from '../../../core/api/types'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import type { AsyncResourceState } from '../../../shell/kit/data/useAsyncResource'
import { FormText } from './FormFields'
import type { ModelEditorState } from './useModelEditor'

interface UpstreamFieldProps {
  readonly editor: ModelEditorState
  readonly upstream: AsyncResourceState<UpstreamModels>
}

/** The model that is called in truth, with those that the gateway offers. */
export function UpstreamField({ editor, upstream }: UpstreamFieldProps) {
  const list = useId()
  const { names, channels } = upstream.status === 'ready' ? upstream.data : { names: [], channels: {} }
  const serving = new Map(Object.entries(channels))
  return (
    <div>
      <FormText
        editor={editor}
        name="upstreamModel"
        placeholder={editor.model ? '留空 = 保留当前上游名' : '留空 = 与模型 ID 相同'}
        list={list}
        hint={<UpstreamHint editor={editor} isLoading={upstream.status === 'loading'} names={names} />}
      />
      <datalist id={list}>
        {names.map(name => (
          <option key={name} value={name} label={serving.get(name)?.join(' · ') || undefined} />
        ))}
      </datalist>
    </div>
  )
}

interface UpstreamHintProps {
  readonly editor: ModelEditorState
  readonly isLoading: boolean
  readonly names: readonly string[]
}

function UpstreamHint({ editor, isLoading, names }: UpstreamHintProps) {
  const { t } = useI18n()
  const { model, form } = editor
  if (isLoading) return t('正在拉取岱衡当前可用模型…')
  if (names.length === 0) return t('岱衡暂不可达，无法给出建议列表；请确认名字与岱衡渠道配置一致')
  const name = form.upstreamModel.trim() || (model ? '' : form.id.trim())
  return name === '' || names.includes(name)
    ? t(
        '「灵动」「深思」这类展示名只是 App 端马甲，这里决定它背后真正调用的模型；下拉可选岱衡当前 {n} 个可用模型',
        { n: names.length },
      )
    : t('⚠ 岱衡当前未见此模型名，聊天可能会报错；确认是刚配置好还没同步，可继续保存')
}
