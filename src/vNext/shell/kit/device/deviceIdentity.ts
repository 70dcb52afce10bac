import { type AppPlatform, getNativePlatform, isNativeRuntime } from '../../../core/device/platform'

const APP_NAME = '栖川 App'
const MAX_LABEL_LENGTH = 96
const MAX_PART_LENGTH = 40
const MAX_ID_LENGTH = 128
const ANSWER_LIMIT_MS = 3000

const KINDS: Readonly<Partial<Record<AppPlatform, string>>> = { 'ios-app': 'iOS', 'android-app': 'Android' }

/** A plugin that stays silent must not hold up a sign-in. */
const answerOf = <Answer>(answer: Promise<Answer>): Promise<Answer> =>
  Promise.race([
    answer,
    new Promise<never>((_, reject) => {
      setTimeout(() => reject(new Error('The shell gives no answer')), ANSWER_LIMIT_MS)
    }),
  ])

/** The device name that a sign-in carries, as the list of signed-in devices shows it. */
export async function getDeviceLabel(): Promise<string> {
  if (!isNativeRuntime()) return 'Web · 浏览器'
  const label = `${APP_NAME} · ${KINDS[getNativePlatform()] ?? 'App'}`
  try {
    const { Device } = await import('@capacitor/device')
    const { manufacturer, model } = await answerOf(Device.getInfo())
    const names = new Set([manufacturer, model].map(cleanDeviceText).filter(Boolean))
    return names.size > 0 ? `${label} · ${[...names].join(' ')}`.slice(0, MAX_LABEL_LENGTH) : label
  } catch {
    // The kind alone still tells the devices of one user apart.
    return label
  }
}

/** The shell's identifier of this device; none in a browser. */
export async function getDeviceId(): Promise<string | undefined> {
  if (!isNativeRuntime()) return undefined
  try {
    const { Device } = await import('@capacitor/device')
    const { identifier } = await answerOf(Device.getId())
    return identifier.trim().slice(0, MAX_ID_LENGTH) || undefined
  } catch {
    return undefined
  }
}

export function cleanDeviceText(value: unknown): string {
  if (typeof value !== 'string') return ''
  return value
    .replace(/\p{Cc}/gu, ' ')
    .trim()
    .slice(0, MAX_PART_LENGTH)
}
