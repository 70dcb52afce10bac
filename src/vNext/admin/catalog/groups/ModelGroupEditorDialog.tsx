import { ShieldAlert } from 'lucide-react'
import type { ReactNode } from 'react'
import type { AdminModel, AdminModelGroup } from '../../../core/api/types'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import type { AsyncResourceState } from '../../../shell/kit/data/useAsyncResource'
import {
  BusyButton,
  Button,
  Field,
  Form,
  Loaded,
  Skeleton,
  SwitchRow,
  TextInput,
} from '../../../shell/kit/ui'
import { EditorDialog } from '../../shared/EditorDialog'
import { QuietLabel } from '../../shared/QuietLabel'
import { GROUP_FIELDS, membersOn } from './groupForm'
import { MemberPicker } from './MemberPicker'
import { type GroupEditorState, useGroupEditor } from './useGroupEditor'

const FORM_ID = 'model-group'

interface ModelGroupEditorDialogProps {
  /** The group to edit; null for a new one. */
  readonly group: AdminModelGroup | null
  readonly existingIds: readonly string[]
  readonly allModels: AsyncResourceState<readonly AdminModel[]>
  readonly onClose: () => void
  readonly onSaved: (group: AdminModelGroup) => void
  readonly onFailed: () => void
}

/** Open while it is mounted: its form and its idempotency key go with it. */
export function ModelGroupEditorDialog({
  group,
  existingIds,
  allModels,
  onClose,
  ...outcomes
}: ModelGroupEditorDialogProps) {
  const { t } = useI18n()
  const editor = useGroupEditor({ group, existingIds, ...outcomes })
  const { form, busy, toggleMember, setMembers } = editor
  const isDefault = group?.isDefault ?? false
  const members = allModels.data ? membersOn(allModels.data, form.members) : form.members

  return (
    <EditorDialog
      title={group ? t('编辑分组 · {name}', { name: t(group.name) }) : t('新建分组')}
      width={520}
      formId={FORM_ID}
      editor={editor}
      error={editor.fault}
      onClose={onClose}
    >
      <PriceRefusal editor={editor} />
      <Form id={FORM_ID} onSubmit={() => editor.submit(false)}>
        <fieldset className="qc-admin-set" disabled={busy}>
          <div className="qc-admin-pair">
            <GroupText
              editor={editor}
              name="id"
              placeholder="如 premium"
              hint={group && t('分组 ID 创建后不可修改')}
              readOnly={group !== null}
            />
            <GroupText editor={editor} name="name" placeholder="如 尊享" />
          </div>
          <GroupText editor={editor} name="description" placeholder="如：高峰时段优先响应" />
          <div className="qc-admin-pair">
            <GroupText
              editor={editor}
              name="multiplier"
              placeholder="如 2 或 1.5"
              hint={t('最终价 = 模型基础价 × 该倍数；×1 即公开价')}
              inputMode="decimal"
            />
            <GroupText
              editor={editor}
              name="sortOrder"
              hint={t('数字小的在用户端排前面')}
              inputMode="numeric"
            />
          </div>
          <SwitchRow
            label={t(GROUP_FIELDS.visible.label)}
            note={t(isDefault ? '默认分组必须保持可见，不可关闭' : '关闭后用户端不再出现该分组')}
            checked={isDefault || form.visible}
            disabled={isDefault}
            onChange={visible => editor.edit({ visible })}
          />
          <Field
            className="qc-admin-field"
            label={<QuietLabel text={t('组内模型（已选 {n} 个）', { n: members.length })} />}
            hint={t(
              '保存为成员全量替换：以当前勾选为准，未勾选的模型将移出本组；组内展示顺序跟随「模型与价格」的全局排序',
            )}
          >
            <Loaded state={allModels} skeleton={<Skeleton height={140} radius={12} />} noticeless>
              {models => (
                <MemberPicker
                  models={models}
                  members={form.members}
                  onToggle={toggleMember}
                  onSetAll={setMembers}
                />
              )}
            </Loaded>
          </Field>
        </fieldset>
      </Form>
    </EditorDialog>
  )
}

interface GroupTextProps {
  readonly editor: GroupEditorState
  readonly name: 'id' | 'name' | 'description' | 'multiplier' | 'sortOrder'
  /** A text key. */
  readonly placeholder?: string
  readonly hint?: ReactNode
  readonly inputMode?: 'decimal' | 'numeric'
  readonly readOnly?: boolean
}

function GroupText({ editor, name, placeholder, hint, ...input }: GroupTextProps) {
  const { t } = useI18n()
  return (
    <Field className="qc-admin-field" label={<QuietLabel text={t(GROUP_FIELDS[name].label)} />} hint={hint}>
      <TextInput
        small
        autoComplete="off"
        {...input}
        value={editor.form[name]}
        placeholder={placeholder && t(placeholder)}
        onChange={text => editor.edit({ [name]: text })}
      />
    </Field>
  )
}

/** Stays in sight until it is answered, wherever the form is scrolled. */
function PriceRefusal({ editor }: { readonly editor: GroupEditorState }) {
  const { t } = useI18n()
  const { priceRefusal, busy } = editor
  if (priceRefusal === null) return null
  return (
    <div className="qc-admin-guard is-danger qc-group-guard" role="alert">
      <ShieldAlert size={17} className="qc-icon" />
      <p>{priceRefusal}</p>
      <div>
        <Button small disabled={busy} onClick={editor.reconsiderPrice}>
          {t('取消')}
        </Button>
        <BusyButton small variant="danger" busy={busy} onClick={() => editor.submit(true)}>
          {t('确认按当前价格保存')}
        </BusyButton>
      </div>
    </div>
  )
}
