import { afterEach, describe, expect, it, vi } from 'vitest'
import { setLang } from '../../../core/i18n/translate'
import type { RelayTtl } from '../../works/retention'
import { isTransientSaveError, nativeSaveReason } from './saveFailures'
import { saveVideoToDevice, videoFileTimestamp } from './saveVideoToDevice'

const MB = 1024 * 1024
const device = vi.hoisted(() => ({ isNative: true, saveUrl: vi.fn(), saveOrShareFile: vi.fn() }))

vi.mock('../../../core/device/platform', async load => ({
  ...(await load<object>()),
  isNativeApp: () => device.isNative,
}))
vi.mock('../../../shell/kit/device/mediaSaver', () => ({ saveUrlToDevice: device.saveUrl }))
vi.mock('../../../shell/kit/device/saveOrShareFile', () => ({ saveOrShareFile: device.saveOrShareFile }))

afterEach(() => {
  vi.resetAllMocks()
  device.isNative = true
})

const STAGED: RelayTtl = { kind: 'staged', text: '', remain: '剩 5 小时' }

function save({ size = MB, declaredSize = size as number | null, cloud = STAGED } = {}) {
  device.saveOrShareFile.mockResolvedValue({ kind: 'saved', text: 'by the page' })
  const content = {
    declaredSize,
    read: vi.fn(async () => ({ size }) as Blob),
    discard: vi.fn(async () => {}),
  }
  const outcome = saveVideoToDevice({
    request: { url: 'u', headers: { Authorization: 'old' } },
    refreshedRequest: async () => ({ url: 'u', headers: { Authorization: 'new' } }),
    openContent: async () => content,
    cloud,
  })
  return { outcome, content }
}

describe('saving a video', () => {
  it('lets the phone fetch it, with a fresh token where the old one was refused', async () => {
    device.saveUrl.mockRejectedValueOnce({ code: 'HTTP_401' })
    device.saveUrl.mockResolvedValueOnce({ kind: 'saved', text: 'by the phone' })
    await expect(save().outcome).resolves.toMatchObject({ text: 'by the phone' })
    expect(device.saveUrl.mock.calls.map(([request]) => request.headers.Authorization)).toEqual([
      'old',
      'new',
    ])
  })

  it('gives up where only the user can help, or a fresh token is refused too', async () => {
    for (const failure of [{ code: 'PHOTOS_PERMISSION_DENIED' }, { message: 'HTTP 401' }]) {
      device.saveUrl.mockRejectedValue(failure)
      await expect(save().outcome).rejects.toBe(failure)
    }
    expect(device.saveOrShareFile).not.toHaveBeenCalled()
  })

  it('fetches it through the page after any other failure', async () => {
    device.saveUrl.mockRejectedValue(new Error('SocketTimeoutException'))
    await expect(save().outcome).resolves.toMatchObject({ text: 'by the page' })
    const [, name] = device.saveOrShareFile.mock.calls[0] ?? []
    expect(name).toMatch(/^栖川视频-\d{8}-\d{6}\.mp4$/)
  })

  it('says what to do instead when it is too large for the phone shell, without reading it', async () => {
    device.saveUrl.mockResolvedValue(null)
    const announced = save({ size: 40 * MB })
    await expect(announced.outcome).rejects.toThrow(
      /^这份文件 40\.0 MB.*更新到最新版.*还没同步.*剩 5 小时可同步/,
    )
    expect(announced.content.read).not.toHaveBeenCalled()
    expect(announced.content.discard).toHaveBeenCalled()

    device.saveUrl.mockRejectedValue(new Error('SocketTimeoutException'))
    const unannounced = save({ size: 40 * MB, declaredSize: null, cloud: { kind: 'expired' } })
    await expect(unannounced.outcome).rejects.toThrow(/下载超时。这类故障多半是一时的.*已经过期/)

    device.isNative = false
    await expect(save({ size: 40 * MB }).outcome).resolves.toBeDefined()
  })

  it.each([
    [{ code: 'HTTP_503', message: 'x' }, true],
    [{ code: 'HTTP_404', message: 'network timeout' }, false],
    [new Error('HTTP 429 too many'), true],
    ['Connection reset', true],
    [new Error('disk on fire'), false],
  ])('%j may pass by itself: %s', (error, expected) => expect(isTransientSaveError(error)).toBe(expected))

  it('names the reason as well as it can', async () => {
    await setLang('zh')
    expect(
      [new Error(' EOFException '), { message: 'odd' }, { code: 'E7' }, null].map(nativeSaveReason),
    ).toEqual(['下载中途断流', 'odd', '原生保存返回 E7', '原生保存没有说明原因'])
  })

  it('dates the file by the clock of the device', () =>
    expect(videoFileTimestamp(new Date(2026, 2, 14, 9, 30, 5))).toBe('20260314-093005'))
})
