import { Menu, PanelLeft, Search } from 'lucide-react'
import type { ReactNode } from 'react'
import { readWorkbenchLayout } from '../../chat/workbenchLayout'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { classes, ImageModuleIcon, RoleModuleIcon, VideoModuleIcon, XuanxueModuleIcon } from '../kit/ui'
import type { TourDemoName } from './tourSteps'
import './tourDemo.css'

const MODELS = ['Claude', 'GPT', 'DeepSeek', 'Kimi'] as const
const MODEL_BEFORE = 'Claude'
const MODEL_AFTER = 'DeepSeek'

const MODULES = [
  { label: '图片', Icon: ImageModuleIcon },
  { label: '视频', Icon: VideoModuleIcon },
  { label: '角色', Icon: RoleModuleIcon },
  { label: '玄学', Icon: XuanxueModuleIcon },
] as const

const STUDIOS = [
  { label: '生成图片', Icon: ImageModuleIcon },
  { label: '生成视频', Icon: VideoModuleIcon },
] as const

/** A small drawing of the interface that plays by itself; the text beside it says the same. */
export function TourDemo({ name }: { name: TourDemoName }) {
  return name === 'model-switch' ? <ModelSwitchDemo /> : <DrawerEntryDemo />
}

function DemoStage({ className, children }: { className: string; children: ReactNode }) {
  const { t } = useI18n()
  return (
    <div className={classes('qc-tourdemo', className)} aria-hidden="true">
      {children}
      <i className="qc-tourdemo-touch" />
      <span className="qc-tourdemo-tag">{t('界面示意')}</span>
    </div>
  )
}

function ModelSwitchDemo() {
  const { t } = useI18n()
  return (
    <DemoStage className="is-models">
      <div className="qc-tourdemo-picker">
        {MODELS.map(model => (
          <span key={model} className={classes(model === MODEL_AFTER && 'is-target')}>
            {model}
          </span>
        ))}
      </div>
      <div className="qc-tourdemo-input">
        <span>{t('输入消息')}</span>
        <i />
        <i />
        <b className="qc-tourdemo-pill">
          <span>{MODEL_BEFORE}</span>
          <span>{MODEL_AFTER}</span>
        </b>
      </div>
    </DemoStage>
  )
}

function DrawerEntryDemo() {
  const { t } = useI18n()
  const isWorkbench = readWorkbenchLayout() === 'workbench'
  const entries = isWorkbench ? MODULES : STUDIOS
  const rows = (
    <div className="qc-tourdemo-rows">
      <i />
      <i />
      <i />
    </div>
  )
  return (
    <DemoStage className={classes('is-drawer', isWorkbench ? 'is-workbench' : 'is-classic')}>
      <div className="qc-tourdemo-bar">
        {isWorkbench ? <PanelLeft size={15} className="qc-icon" /> : <Menu size={15} className="qc-icon" />}
        <i />
        <i />
        <i />
      </div>
      <div className="qc-tourdemo-lines">
        <i />
        <i />
        <i />
      </div>
      <div className="qc-tourdemo-panel">
        {isWorkbench ? (
          <div className="qc-tourdemo-search">
            <Search size={11} className="qc-icon" />
          </div>
        ) : (
          rows
        )}
        <div className="qc-tourdemo-entries">
          {entries.map(({ label, Icon }) => (
            <span key={label}>
              <Icon size={14} />
              {t(label)}
            </span>
          ))}
        </div>
        {isWorkbench && rows}
      </div>
    </DemoStage>
  )
}
