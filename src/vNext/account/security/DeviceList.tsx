import { Laptop, Smartphone, Tablet } from 'lucide-react'
import { type MouseEvent, useRef, useState } from 'react'
import type { DeviceSession } from '../../core/api/types'
import { useApi } from '../../core/contexts'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { doneIfGone } from '../../shell/kit/data/doneIfGone'
import { useAction } from '../../shell/kit/data/useAction'
import type { CachedResourceState } from '../../shell/kit/data/useCachedResource'
import { formatDateTime } from '../../shell/kit/format'
import {
  BusyButton,
  Chip,
  isRepeatedPress,
  JoinDot,
  Loaded,
  Rows,
  Skeleton,
  StateBlock,
  useToast,
} from '../../shell/kit/ui'
import { useFocusInRows } from '../../shell/kit/ui/table/useFocusInRows'

export type DeviceListState = CachedResourceState<readonly DeviceSession[]>

export function DeviceList({ devices }: { readonly devices: DeviceListState }) {
  const { t } = useI18n()
  const api = useApi()
  const toast = useToast()
  const section = useRef<HTMLElement>(null)
  const focusInRows = useFocusInRows(section)
  /** The device whose button asks for a second press. */
  const [armed, setArmed] = useState<string | null>(null)
  const signOut = useAction({
    send: (id: string) => api.auth.revokeSession(id).catch(doneIfGone),
    targetOf: id => id,
    onDone: (_, id) => {
      toast(t('已下线该设备'))
      setArmed(current => (current === id ? null : current))
      devices.mutate(list => list?.filter(device => device.id !== id))
      devices.refresh()
    },
    isRepeatable: true,
  })
  const skeleton = (
    <div className="qc-stack" role="status" aria-label={t('加载中')}>
      <Skeleton height={60} radius={12} />
      <Skeleton height={60} radius={12} />
    </div>
  )
  return (
    <section ref={section} className="qc-devices" aria-label={t('登录设备')} {...focusInRows}>
      <Loaded state={devices} skeleton={skeleton}>
        {list =>
          list.length === 0 ? (
            <StateBlock title={t('没有其他登录设备')} />
          ) : (
            <Rows>
              {list.map(device => (
                <Device
                  key={device.id}
                  device={device}
                  isArmed={armed === device.id}
                  isLeaving={signOut.busyTarget === device.id}
                  onArm={() => setArmed(device.id)}
                  onConfirm={() => signOut.run(device.id)}
                />
              ))}
            </Rows>
          )
        }
      </Loaded>
    </section>
  )
}

interface DeviceProps {
  readonly device: DeviceSession
  readonly isArmed: boolean
  readonly isLeaving: boolean
  readonly onArm: () => void
  readonly onConfirm: () => void
}

function Device({ device, isArmed, isLeaving, onArm, onConfirm }: DeviceProps) {
  const { t } = useI18n()
  const Icon = iconFor(device.deviceName)
  const seen = t('最近活跃 {time}', { time: formatDateTime(device.lastSeenAt) })
  const press = (event: MouseEvent) => {
    if (!isArmed) onArm()
    else if (!isRepeatedPress(event)) onConfirm()
  }
  return (
    <div className="qc-row" data-row={device.id}>
      <Icon size={19} className="qc-icon" />
      <span className="qc-row-text">
        <span className="qc-row-main">
          {/* The phone application gives its name in Chinese, whatever the language */}
          {device.deviceName.replace(/^栖川/, t('栖川'))}
          {device.current && <Chip>{t('本机')}</Chip>}
        </span>
        <small>
          <span className="qc-devices-seen">{seen}</span>
          {device.ipHint && (
            <>
              <JoinDot />
              {device.ipHint}
            </>
          )}
        </small>
      </span>
      {!device.current && (
        <BusyButton small variant={isArmed ? 'danger' : 'ghost'} busy={isLeaving} onClick={press}>
          {t(isArmed ? '确认下线' : 'acc.deviceSignOut')}
        </BusyButton>
      )}
    </div>
  )
}

/** The name is all that the backend keeps of a device. */
function iconFor(deviceName: string) {
  if (/ipad|tablet|平板/i.test(deviceName)) return Tablet
  return /android|ios|iphone|app/i.test(deviceName) ? Smartphone : Laptop
}
