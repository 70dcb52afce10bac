import type { AdminModel, RoleplaySettings } from '../../../../core/api/types'
import { useApi } from '../../../../core/contexts'
import { useI18n } from '../../../../core/i18n/LanguageProvider'
import { roleplayModelBlurb } from '../../../../roleplay/tavernModels'
import { useAsyncResource } from '../../../../shell/kit/data/useAsyncResource'
import { isAvailableTextModel } from '../../../../shell/kit/models'
import {
  BusyButton,
  Card,
  Checkbox,
  Chip,
  ConflictDialog,
  Field,
  Form,
  Loaded,
  MODEL_STATUS_LABELS,
  Select,
  Skeleton,
  TextInput,
} from '../../../../shell/kit/ui'
import { QuietLabel } from '../../../shared/QuietLabel'
import { useSettingsSection } from './useSettingsSection'
import { blurbName, checkWhitelist, whitelistFields, whitelistForm } from './whitelistForm'

const MAX_BLURB = 80

interface RoleplayModelWhitelistProps {
  readonly settings: RoleplaySettings
  readonly onSaved: () => void
}

/** The models that may tell stories, and what users read about each. */
export function RoleplayModelWhitelist(props: RoleplayModelWhitelistProps) {
  const { t } = useI18n()
  const api = useApi()
  const models = useAsyncResource(() => api.admin.models(), [api])
  return (
    <Card className="qc-rp-white" title={t('对话模型白名单')}>
      <p className="qc-hint">
        {t(
          '勾选＝允许在酒馆使用；全不勾＝不限制。用户端选择器与服务端硬闸同步生效，不用发版。玄学卡自带卡级名单，不受这份影响。',
        )}
      </p>
      <Loaded state={models} skeleton={<Skeleton height={160} />}>
        {models => <Whitelist {...props} models={models} />}
      </Loaded>
    </Card>
  )
}

interface WhitelistProps extends RoleplayModelWhitelistProps {
  readonly models: readonly AdminModel[]
}

function Whitelist({ settings, models, onSaved }: WhitelistProps) {
  const { t } = useI18n()
  const editor = useSettingsSection({
    name: 'whitelist',
    settings,
    formOf: settings => whitelistForm(settings, models),
    fields: whitelistFields(models),
    check: checkWhitelist,
    onSaved,
  })
  const { form, change } = editor
  const { allowed, standard } = form
  const tick = (id: string, isTicked: boolean) =>
    change({ allowed: isTicked ? [...allowed, id] : allowed.filter(other => other !== id) })

  const candidates = models.filter(isAvailableTextModel)
  const ticked = candidates.filter(({ id }) => allowed.includes(id))
  const choices = allowed.length > 0 ? ticked : candidates
  // Unseen, they could not be taken off, and a list of them alone closes the tavern.
  const unavailable = allowed.filter(id => !candidates.some(model => model.id === id))
  return (
    <Form onSubmit={editor.save}>
      <ul className="qc-rp-models">
        {candidates.map(({ id, displayName, status }) => (
          <li key={id}>
            <Checkbox checked={allowed.includes(id)} onChange={isTicked => tick(id, isTicked)}>
              <span>
                {displayName}
                {status === 'degraded' && <Chip tone="warn">{t(MODEL_STATUS_LABELS[status])}</Chip>}
                <small className="qc-admin-code">{id}</small>
              </span>
            </Checkbox>
          </li>
        ))}
        {unavailable.map(id => {
          const model = models.find(model => model.id === id)
          return (
            <li key={id}>
              <Checkbox checked onChange={() => tick(id, false)}>
                <span>
                  {model?.displayName}
                  <Chip tone="warn">{t(MODEL_STATUS_LABELS[model?.status ?? 'offline'])}</Chip>
                  <small className="qc-admin-code">{id}</small>
                </span>
              </Checkbox>
            </li>
          )
        })}
      </ul>
      {allowed.length > 0 && (
        <div className="qc-rp-blurbs">
          <p className="qc-hint">
            {t('每款一句说明（用户在酒馆换模型时看到的那行，80 字内；留空用内置说明）')}
          </p>
          {ticked.map(model => (
            <Field key={model.id} label={model.displayName}>
              <TextInput
                small
                maxLength={MAX_BLURB}
                autoComplete="off"
                placeholder={t(roleplayModelBlurb(model))}
                value={form[blurbName(model.id)] ?? ''}
                onChange={text => change({ [blurbName(model.id)]: text })}
              />
            </Field>
          ))}
        </div>
      )}
      <Field className="qc-admin-field" label={<QuietLabel text={t('默认对话模型（建会话未选型时用它）')} />}>
        <div className="qc-admin-add">
          <Select
            small
            value={standard}
            onChange={standard => change({ standard })}
            options={[
              { value: '', label: t('不指定（沿用系统缺省）') },
              ...choices.map(({ id, displayName }) => ({ value: id, label: displayName })),
            ]}
          />
          <BusyButton type="submit" variant="primary" small busy={editor.busy}>
            {t('保存')}
          </BusyButton>
        </div>
      </Field>
      <ConflictDialog conflict={editor.conflict} />
    </Form>
  )
}
