import { Zap } from 'lucide-react'
import { useEffect, useRef, useState } from 'react'
import type { ApiKey, Model } from '../../../core/api/types'
import { useApi } from '../../../core/contexts'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { BUILD_SETTINGS } from '../../../core/settings'
import { onlyReading } from '../../../shell/kit/data/doubt'
import { useAction } from '../../../shell/kit/data/useAction'
import {
  Banner,
  BusyButton,
  buttonClass,
  Field,
  SegmentedControl,
  Select,
  Sheet,
  useToast,
} from '../../../shell/kit/ui'
import { useSheetSubject } from '../../../shell/kit/ui/modal/useSheetAbout'
import { apiHost, type DesktopTool, isSecretNotRecoverable } from '../keyTexts'
import { buildCcSwitchImportUrl, importChoices } from './importLink'
import { watchToolLaunch } from './toolLaunch'

const LAUNCH_WAIT_MS = 2500

const { ccSwitchUrl: CC_SWITCH_SITE_URL, appHost: PRODUCT_HOMEPAGE_URL } = BUILD_SETTINGS

const TOOLS = [
  { value: 'claude', label: 'Claude Code' },
  { value: 'codex', label: 'Codex' },
] as const satisfies readonly { readonly value: DesktopTool; readonly label: string }[]

interface CcSwitchImportSheetProps {
  /** Open while there is one. */
  readonly target: ApiKey | null
  /** What a key of this group can call. */
  readonly modelsFor: (groupId: string | null) => readonly Model[]
  readonly onClose: () => void
  readonly onRotate: (key: ApiKey) => void
}

export function CcSwitchImportSheet({ target, ...props }: CcSwitchImportSheetProps) {
  const { subject: apiKey, visit } = useSheetSubject(target)
  return apiKey && <ImportSheet key={visit} {...props} apiKey={apiKey} open={target !== null} />
}

interface ImportSheetProps extends Omit<CcSwitchImportSheetProps, 'target'> {
  readonly apiKey: ApiKey
  readonly open: boolean
}

function ImportSheet({ apiKey, open, modelsFor, onClose, onRotate }: ImportSheetProps) {
  const { t } = useI18n()
  const [tool, setTool] = useState<DesktopTool>('claude')
  const [modelId, setModelId] = useState('')
  const choices = importChoices(tool, modelsFor(apiKey.modelGroupId), apiKey.allowedModels)
  const { family, candidates, smallModel, obstacle } = choices
  const launch = useToolLaunch({ open, apiKey, onClose, onRotate })

  return (
    <Sheet
      open={open}
      onClose={launch.close}
      title={t('一键导入 CC Switch')}
      footnote={t('导入的配置里含这把密钥，请只在自己的电脑上操作')}
    >
      <div className="qc-form">
        <p>
          {t('把「{name}」配进电脑上的 CC Switch，之后在它里面一键切换即可。', {
            name: apiKey.name || t('这把密钥'),
          })}
        </p>
        <div className="qc-field">
          <span className="qc-label">{t('配到哪个工具')}</span>
          <SegmentedControl
            block
            label={t('配到哪个工具')}
            options={TOOLS}
            value={tool}
            onChange={next => {
              setTool(next)
              setModelId('')
            }}
          />
        </div>
        {obstacle === 'family' && (
          <Banner tone="warn">
            {t('这把密钥的模型白名单没放行 {family} 系模型，导入后也调不动；先在「编辑」里调整白名单。', {
              family,
            })}
          </Banner>
        )}
        {obstacle !== null && obstacle !== 'family' && (
          <Banner tone="warn">
            {t(
              '这把密钥的白名单没放行后台小模型 {model}：主对话不受影响，但 Claude Code 起标题、检索这类后台任务可能受限。想放开就在「编辑」里把它加进白名单。',
              { model: obstacle.smallModel },
            )}
          </Banner>
        )}
        {candidates.length > 0 && (
          <Field label={t('默认模型')}>
            <Select
              value={modelId}
              onChange={setModelId}
              options={[
                { value: '', label: t('不指定（用工具自己的默认）') },
                ...candidates.map(({ id, displayName, status }) => {
                  const name = displayName || id
                  return status === 'maintenance'
                    ? { value: id, label: t('{name}（维护中）', { name }), disabled: true }
                    : { value: id, label: name }
                }),
              ]}
            />
          </Field>
        )}
        <BusyButton
          variant="primary"
          busy={launch.busy}
          busyText={t('正在准备…')}
          disabled={obstacle === 'family'}
          onClick={() =>
            launch.start(secret =>
              buildCcSwitchImportUrl({
                app: tool,
                name: apiKey.name,
                apiHost: apiHost(),
                apiKey: secret,
                model: modelId,
                haikuModel: smallModel,
                homepage: PRODUCT_HOMEPAGE_URL,
              }),
            )
          }
        >
          <Zap size={16} className="qc-icon" />
          {t('打开 CC Switch 并导入')}
        </BusyButton>
        <DownloadAdvice hasFailed={launch.hasFailed} />
      </div>
    </Sheet>
  )
}

function DownloadAdvice({ hasFailed }: { hasFailed: boolean }) {
  const { t } = useI18n()
  const site = { href: CC_SWITCH_SITE_URL, target: '_blank', rel: 'noopener noreferrer' }
  if (!hasFailed) {
    return (
      CC_SWITCH_SITE_URL && (
        <p className="qc-hint">
          {t('还没装 CC Switch？')}
          <a className="qc-link" {...site}>
            {t('去官网下载')}
          </a>
        </p>
      )
    )
  }
  if (!CC_SWITCH_SITE_URL) {
    return <Banner tone="warn">{t('没弹出确认框？这台电脑可能还没装 CC Switch，装好后再点一次。')}</Banner>
  }
  return (
    <>
      <Banner tone="warn">
        {t('没弹出确认框？这台电脑可能还没装 CC Switch——先从下面的官网下载安装，装好后再点一次。')}
      </Banner>
      <a className={buttonClass({ variant: 'ghost' })} {...site}>
        {t('去 CC Switch 官网下载')}
      </a>
    </>
  )
}

/** Fetches the secret, opens the link that holds it and sees whether the tool takes over. */
function useToolLaunch({
  open,
  apiKey,
  onClose,
  onRotate,
}: Pick<ImportSheetProps, 'open' | 'apiKey' | 'onClose' | 'onRotate'>) {
  const { t } = useI18n()
  const { apiKeys } = useApi()
  const toast = useToast()
  const [state, setState] = useState<'idle' | 'watching' | 'failed'>('idle')
  const stopWatching = useRef(() => {})

  // biome-ignore lint/correctness/useExhaustiveDependencies: closing the sheet ends the watch
  useEffect(() => () => stopWatching.current(), [open])

  const close = () => {
    setState('idle')
    onClose()
  }
  const launch = useAction({
    send: async (linkWith: (secret: string) => string) => {
      const { secret } = await onlyReading(apiKeys.reveal(apiKey.id))
      return linkWith(secret)
    },
    onDone: link => {
      openLink(link)
      setState('watching')
      stopWatching.current = watchToolLaunch(LAUNCH_WAIT_MS, outcome => {
        if (outcome === 'no-reaction') return setState('failed')
        toast(t('已唤起 CC Switch，请在弹出的确认框里点「导入」'))
        close()
      })
    },
    onFail: error => {
      if (!isSecretNotRecoverable(error)) return false
      close()
      onRotate(apiKey)
      return true
    },
    scope: open,
  })
  const start = (linkWith: (secret: string) => string) => {
    setState('idle')
    launch.run(linkWith)
  }
  return { start, close, busy: launch.busy || state === 'watching', hasFailed: state === 'failed' }
}

/** The page stays: an address of another program goes to the operating system. */
const openLink = (link: string) => location.assign(link)
