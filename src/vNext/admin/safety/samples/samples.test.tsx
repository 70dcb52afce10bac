// @vitest-environment jsdom
import { beforeEach, expect, it, vi } from 'vitest'
import type { QichuanApi } from '../../../core/api/QichuanApi'
import type { AdminVideoSample } from '../../../core/api/types'
import { createApiError, createNetworkError } from '../../../core/errors'
import { compressImageToDataUrl } from '../../../shell/kit/device/compressImage'
import { laterAnswer } from '../../../testing/laterAnswer'
import { openTestPage } from '../../../testing/openTestPage'
import { videoSample } from '../../../testing/records/works'
import { AdminVideoSamplesPage } from './AdminVideoSamplesPage'
import { type SampleForm, sampleFault, sampleForm, sampleInput } from './sampleForm'

vi.mock('../../../shell/kit/device/compressImage', async original => ({
  ...(await original<typeof import('../../../shell/kit/device/compressImage')>()),
  compressImageToDataUrl: vi.fn(),
}))

type Admin = QichuanApi['admin']

beforeEach(() => {
  Object.assign(URL, { createObjectURL: () => 'blob:poster', revokeObjectURL: () => {} })
})

const open = (samples: AdminVideoSample[], admin: Partial<Admin> = {}) =>
  openTestPage(<AdminVideoSamplesPage />, {
    address: '/admin/video-samples',
    replace: {
      admin: { videoSamples: async () => samples, videoSampleContent: async () => new Blob(), ...admin },
    },
  })
type OpenPage = Awaited<ReturnType<typeof open>>

const VIDEO = '成片（mp4 ≤20MB，上架必备）'
const POSTER = '封面（jpg/png/webp，自动压成 jpg）'
const REFERENCE = '参考视频（mp4 ≤20MB，续接演示的上一段）'

function choose(page: OpenPage, slot: string, file: File) {
  const input = page.find(slot)
  return page.perform(() => {
    Object.defineProperty(input, 'files', { value: [file], configurable: true })
    Object.defineProperty(input, 'value', { value: '', writable: true, configurable: true })
    input.dispatchEvent(new Event('change', { bubbles: true }))
  })
}

const FORM = { ...sampleForm(null), title: '雪夜', prompt: '路灯下的猫', modelDisplayName: '快速档' }

it.each<[string | null, Partial<SampleForm>]>([
  [null, { duration: ' 7 ', sortOrder: '-3' }],
  ['标题不能为空', { title: ' ' }],
  ['提示词不能为空——「试一试」要靠它回填创作区', { prompt: '' }],
  ['档位显示名不能为空', { modelDisplayName: ' ' }],
  ...['0', '61', '5.5', ''].map((duration): [string, Partial<SampleForm>] => [
    '时长需为 1–60 的整数秒',
    { duration },
  ]),
  ...['1.5', '', '-'].map((sortOrder): [string, Partial<SampleForm>] => ['排序号需为整数', { sortOrder }]),
])('%s: %o', (fault, change) => {
  expect(sampleFault({ ...FORM, ...change })).toBe(fault)
})

it('a sample is sent trimmed, with nothing for what the model chooses', () => {
  expect(sampleInput({ ...FORM, title: ' 雪夜 ', modelId: '  ', duration: ' 7 ', sortOrder: '-3' })).toEqual({
    title: '雪夜',
    prompt: '路灯下的猫',
    mode: 'text_to_video',
    modelId: null,
    modelDisplayName: '快速档',
    durationSeconds: 7,
    ratio: null,
    generateAudio: true,
    sortOrder: -3,
  })
})

it('only a sample with its video is published, and none is taken out unasked', async () => {
  const answer = laterAnswer<AdminVideoSample>()
  const shown = videoSample({ id: 'shown', title: '日出', status: 'published' })
  const ready = videoSample({ id: 'ready', title: '雪夜', status: 'hidden' })
  const bare = videoSample({ id: 'bare', title: '空', status: 'hidden', videoMime: '' })
  const update = vi.fn<Admin['updateVideoSample']>()
  const page = await open([shown, ready, bare], { updateVideoSample: update })
  await page.click('上架开关：空')
  await page.click('上架开关：日出')
  expect(page.toasts()).toEqual(['这条还没有成片：点「编辑」上传成片后才能上架'])
  await page.click('取消')
  expect(update).not.toHaveBeenCalled()

  update.mockReturnValueOnce(answer.promise)
  await page.click('上架开关：雪夜')
  expect(page.find('上架开关：日出')).toMatchObject({ disabled: true })
  await page.perform(() => answer.resolve({ ...ready, status: 'published' }))
  expect(page.toasts()).toContain('「雪夜」已上架，用户端样品画廊可以看到了')

  update.mockRejectedValueOnce(createApiError({ code: 'SERVER_ERROR', message: '服务繁忙', status: 500 }))
  await page.click('上架开关：日出')
  await page.click('下架')
  expect(page.toasts()).toContain('下架失败：服务繁忙')
  expect(update.mock.calls).toEqual([
    ['ready', { status: 'published' }],
    ['shown', { status: 'hidden' }],
  ])
})

it('what was removed although the answer was lost is not asked about again', async () => {
  const kept = [videoSample({ id: 'kept', title: '日出' })]
  const videoSamples = vi.fn<Admin['videoSamples']>().mockResolvedValue(kept)
  videoSamples.mockResolvedValueOnce([...kept, videoSample({ id: 'gone', title: '雪夜' })])
  const page = await open([], { videoSamples, deleteVideoSample: () => Promise.reject(createNetworkError()) })
  await page.click('删除 雪夜')
  await page.click('永久删除')
  await page.until(() => !page.has('[role=dialog]'))
  expect([page.has('删除 雪夜'), page.has('删除 日出')]).toEqual([false, true])
})

it('a new sample whose answer was lost keeps its key until something changes', async () => {
  const create = vi.fn<Admin['createVideoSample']>().mockRejectedValue(createNetworkError())
  const page = await open([], { createVideoSample: create })
  await page.click('新增样品')
  await page.click('保存')
  expect(page.find('[role=dialog]').textContent).toContain('标题不能为空')
  await page.type('标题', '雪夜')
  await page.type('提示词', '路灯下的猫')
  await page.type('档位显示名', '快速档')
  await page.click('保存')
  await page.click('保存')
  await page.click('生成音频')
  create.mockResolvedValue(videoSample({ id: 'new', title: '雪夜' }))
  await page.click('保存')
  const [first, again, silent] = create.mock.calls
  expect(again).toEqual(first)
  expect(silent?.[1]).not.toBe(first?.[1])
  expect(page.has('[role=dialog]')).toBe(false)
})

it('media are checked before they are read, and show as soon as they are there', async () => {
  const sample = videoSample({ id: 's', posterMime: '', posterBytes: null })
  const upload = vi.fn<Admin['uploadVideoSampleMedia']>()
  const page = await open([sample], { uploadVideoSampleMedia: upload })
  await page.click('编辑')
  expect(page.has(REFERENCE)).toBe(false)
  await page.click('参考视频续接')
  await choose(page, REFERENCE, new File(['x'], 'a.mov', { type: 'video/quicktime' }))
  expect(page.find('[role=dialog]').textContent).toContain('只支持 mp4 视频，请先转成 mp4 再上传')
  const huge = new File(['x'], 'a.mp4', { type: 'video/mp4' })
  Object.defineProperty(huge, 'size', { value: 20 * 1024 * 1024 + 1 })
  await choose(page, VIDEO, huge)
  expect(page.find('[role=dialog]').textContent).toContain('视频超过 20MB，请压缩后再上传')
  expect(upload).not.toHaveBeenCalled()

  vi.mocked(compressImageToDataUrl).mockResolvedValue('data:image/jpeg;base64,AA==')
  upload.mockResolvedValue({ ...sample, posterMime: 'image/jpeg', posterBytes: 2048 })
  await choose(page, POSTER, new File(['x'], 'a.png', { type: 'image/png' }))
  expect(upload.mock.calls).toEqual([['s', 'poster', 'data:image/jpeg;base64,AA==']])
  expect(page.find('[role=dialog]').textContent).toContain('已上传 · 2 KB')
  expect(page.toasts()).toEqual(['封面已上传'])
})
