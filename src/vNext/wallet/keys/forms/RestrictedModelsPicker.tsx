import { useI18n } from '../../../core/i18n/LanguageProvider'
import { Choice, Fold, Skeleton } from '../../../shell/kit/ui'
import type { ModelShelfDesk } from '../useModelShelf'
import type { KeyForm } from './keyForm'
import type { KeyFormState } from './useKeyForm'

interface RestrictedModelsPickerProps {
  readonly shelf: ModelShelfDesk
  readonly form: Pick<KeyFormState<KeyForm>, 'values' | 'change'>
  readonly startsOpen?: boolean
}

export function RestrictedModelsPicker({ shelf, form, startsOpen = false }: RestrictedModelsPickerProps) {
  const { t } = useI18n()
  const { models: chosen, groupId } = form.values
  const toggle = (id: string) =>
    form.change({ models: chosen.includes(id) ? chosen.filter(other => other !== id) : [...chosen, id] })
  const hint =
    shelf.groupList && groupId !== null
      ? '只列出所选分组里的模型。全不选 = 该分组内不限；选中后这把 Key 只能调用所选模型'
      : '全不选 = 不限制；选中后这把 Key 只能调用所选模型'
  return (
    <Fold
      title={chosen.length > 0 ? t('限定模型（已选 {n} 个）', { n: chosen.length }) : t('限定模型（不限）')}
      startsOpen={startsOpen}
    >
      {shelf.state.status === 'ready' && (
        <div>
          <div className="qc-keymodels">
            {shelf
              .modelsFor(groupId)
              // Films are made in the application alone.
              .filter(model => model.videoPricePerSecondMicrounits == null)
              .map(({ id, displayName }) => (
                <Choice key={id} active={chosen.includes(id)} onClick={() => toggle(id)}>
                  {displayName}
                </Choice>
              ))}
          </div>
          <p className="qc-hint">{t(hint)}</p>
        </div>
      )}
      {shelf.state.status === 'error' && (
        <p className="qc-hint">{t('模型列表加载失败，可稍后再改（不影响其他字段保存）')}</p>
      )}
      {shelf.state.status === 'loading' && <Skeleton height={34} radius={17} />}
    </Fold>
  )
}
