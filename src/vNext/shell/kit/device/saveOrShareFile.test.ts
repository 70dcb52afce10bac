// @vitest-environment jsdom
import { beforeEach, expect, it, vi } from 'vitest'
import { saveOrShareFile } from './saveOrShareFile'
import { LONG_TOAST_MS, reportSave, saveErrorToast, saveOutcome } from './saveOutcome'

const device = vi.hoisted(() => ({
  isShell: false,
  plugins: ['Filesystem', 'Share'],
  saveMedia: vi.fn(),
  writeFile: vi.fn(async ({ path }: { path: string }) => ({ uri: `file:///cache/${path}` })),
  share: vi.fn(),
}))

vi.mock('../../../core/device/platform', async load => ({
  ...(await load<object>()),
  isNativeApp: () => device.isShell,
}))
vi.mock('@capacitor/core', () => ({
  Capacitor: { isPluginAvailable: (name: string) => device.plugins.includes(name) },
  ExceptionCode: {},
  registerPlugin: () => ({ saveBase64: device.saveMedia }),
}))
vi.mock('@capacitor/filesystem', () => ({
  Directory: { Cache: 'CACHE' },
  Filesystem: { writeFile: device.writeFile },
}))
vi.mock('@capacitor/share', () => ({ Share: { share: device.share } }))

const clicked: string[] = []

beforeEach(() => {
  vi.clearAllMocks()
  clicked.length = 0
  Object.assign(device, { isShell: false, plugins: ['Filesystem', 'Share'] })
  URL.createObjectURL = () => 'blob:x'
  URL.revokeObjectURL = () => {}
  HTMLAnchorElement.prototype.click = function () {
    clicked.push(this.download)
  }
})

const picture = new Blob(['x'], { type: 'image/png' })
const document = new Blob(['x'])
const cancelled = saveOutcome('cancelled', '已取消')

function browserShares(share: () => Promise<void>, userAgent = 'iPhone') {
  vi.stubGlobal('navigator', { userAgent, canShare: () => true, share })
}

it('puts pictures into the album, and offers them in the share sheet when the album refuses', async () => {
  device.isShell = true
  device.saveMedia.mockResolvedValueOnce({ target: 'gallery', displayPath: '相册/a.png' })
  expect(await saveOrShareFile(picture, 'a.png')).toEqual(saveOutcome('saved', '已保存到相册（相册/a.png）'))
  device.saveMedia.mockRejectedValueOnce({ code: 'PHOTOS_SAVE_FAILED' })
  expect(await saveOrShareFile(picture, '../a.png')).toEqual(
    saveOutcome('shared', '已导出，选择保存位置或发送'),
  )
  expect(device.share).toHaveBeenCalledWith({ title: '../a.png', files: ['file:///cache/.._a.png'] })
})

it('takes a dismissed share sheet for a cancelled save, and anything else for a failure', async () => {
  device.isShell = true
  device.share.mockRejectedValueOnce(new Error('Share canceled'))
  expect(await saveOrShareFile(document, 'a.pdf')).toEqual(cancelled)
  device.share.mockRejectedValueOnce(new Error('no activity'))
  await expect(saveOrShareFile(document, 'a.pdf')).rejects.toThrow('no activity')
  device.plugins = ['Filesystem']
  expect(await saveOrShareFile(document, 'a.pdf')).toEqual(
    saveOutcome('saved', '已保存：file:///cache/a.pdf'),
  )
})

it('refuses what the bridge cannot carry, and leaves time to read the way out', async () => {
  device.isShell = true
  const failure = await saveOrShareFile(new Blob([new Uint8Array(33 * 1024 * 1024)]), 'a.mp4').catch(e => e)
  const [text, duration] = saveErrorToast(failure, '保存失败')
  expect(text).toMatch(/^这份文件 33\.0 MB，超过 App 内保存上限 32\.0 MB。别重新生成/)
  expect(duration).toBe(LONG_TOAST_MS)
  expect(saveErrorToast({ code: 'EMPTY_MEDIA' }, '保存失败')).toEqual(['媒体文件无效或为空，无法保存'])
  expect(saveErrorToast(new Error('x'), '保存失败')).toEqual(['保存失败'])
})

it.each([
  { agent: 'iPhone', intent: undefined, kind: 'shared' },
  { agent: 'iPhone', intent: 'save', kind: 'downloaded' },
  { agent: 'Windows', intent: undefined, kind: 'downloaded' },
  { agent: 'Windows', intent: 'share', kind: 'shared' },
] as const)('in a browser on $agent with the intent $intent: $kind', async ({ agent, intent, kind }) => {
  browserShares(async () => {}, agent)
  const text = kind === 'shared' ? '已导出，可选择「存储图像」保存到相册' : '已下载 a.png'
  expect(await saveOrShareFile(picture, 'a.png', intent && { intent })).toEqual({ kind, text })
  expect(clicked).toEqual(kind === 'downloaded' ? ['a.png'] : [])
})

it('downloads when the browser refuses to share without a fresh press', async () => {
  browserShares(() => Promise.reject(new DOMException('gesture needed', 'NotAllowedError')))
  expect(await saveOrShareFile(picture, 'a.png')).toMatchObject({ kind: 'downloaded' })
  await expect(saveOrShareFile(picture, 'a.png', { intent: 'share' })).rejects.toThrow('gesture needed')
  browserShares(() => Promise.reject(new DOMException('', 'AbortError')))
  expect(await saveOrShareFile(picture, 'a.png')).toEqual(cancelled)
  vi.stubGlobal('navigator', { userAgent: 'Windows' })
  await expect(saveOrShareFile(picture, 'a.png', { intent: 'share' })).rejects.toThrow(
    '当前浏览器不支持文件分享',
  )
})

it.each([
  ['a file that arrived', async () => saveOutcome('saved', 'there'), true, ['there']],
  ['a save that was called off', async () => cancelled, false, ['已取消']],
  ['a failure', () => Promise.reject(new Error('why')), false, ['failed']],
])('tells the user of %s', async (_, save, isSaved, toasted) => {
  const toast = vi.fn()
  expect(await reportSave(toast, save(), 'failed')).toBe(isSaved)
  expect(toast.mock.calls).toEqual([toasted])
})
