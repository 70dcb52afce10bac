import type { QichuanApi } from '../../core/api/QichuanApi'
import type { GalleryImage, ImageGeneration, ImageGenerationInput, VideoItem } from '../../core/api/types'
import type { MockScenarioId } from '../../core/demo/scenarios'
import type { DemoContext } from '../engine/context'
import { HOUR_MS } from '../engine/days'
import { notFoundError, refusal } from '../engine/errors'
import { randomUuid } from '../engine/ids'
import { EMPTY_PAGE, pageByCreatedAt } from '../engine/paging'
import { mediaFile } from '../media/clip'
import { makeDemoImageDataUrl } from '../shared/artwork'
import { DEMO_IMAGE_STAGING_HOURS, DEMO_IMAGE_SYNCED_HOURS } from '../shared/constants'
import { recordUsage } from '../shared/money'
import { requireModel } from '../shared/records'
import { findWork, imageNotFoundError, purgeExpiredWorks } from '../shared/works'
import { dataUrlByteSize } from './works/byteSize'
import { insufficientBalance, moveMoney } from './works/charges'

const DEFAULT_SIZE = '1024x1024'
const MAX_IMAGES = 4
const MAX_FINAL_IMAGE_BYTES = 8 * 1024 * 1024
const FINAL_IMAGE = /^data:image\/(png|jpeg|webp);base64,[A-Za-z0-9+/]+={0,2}$/

/** Pictures, and the relay box where they wait to be fetched. */
export function createImagesDomain(context: DemoContext) {
  const { state, clock, read, write, begin, idempotent, nowText } = context
  const hoursFromNow = (hours: number) => new Date(clock.now() + hours * HOUR_MS).toISOString()

  function currentWork(id: string): GalleryImage | VideoItem | undefined {
    purgeExpiredWorks(state, clock.now())
    return findWork(state, id)
  }

  async function contentOf(id: string): Promise<Blob> {
    const work = currentWork(id)
    if (!work) throw notFoundError('图片')
    return mediaFile(work.url)
  }

  function generate(body: ImageGenerationInput, scenario: MockScenarioId): ImageGeneration {
    const { prompt, n: imageCount = 1, size = DEFAULT_SIZE } = body
    const model = requireModel(state, body.model)
    const price = model.imagePricePerImageMicrounits
    if (!model.capabilities.includes('image') || !price) {
      throw refusal(400, 'MODEL_NO_IMAGE', '该模型不支持文生图，请换一个已开通生图的模型')
    }
    if (!Number.isInteger(imageCount) || imageCount < 1 || imageCount > MAX_IMAGES) {
      throw refusal(400, 'INVALID_IMAGE_COUNT', `一次可生成 1–${MAX_IMAGES} 张图片`)
    }
    const costMicrounits = imageCount * price
    if (scenario === 'insufficient' || state.wallet.availableMicrounits < costMicrounits) {
      throw insufficientBalance()
    }

    const requestId = `imggen-${randomUuid()}`
    const items = Array.from(
      { length: imageCount },
      (_, index): GalleryImage => ({
        id: randomUuid(),
        url: makeDemoImageDataUrl(prompt, size, index),
        prompt: prompt.trim(),
        modelId: model.id,
        size,
        costMicrounits: price,
        createdAt: nowText(),
        syncedAt: null,
        expiresAt: hoursFromNow(DEMO_IMAGE_STAGING_HOURS),
      }),
    )
    state.gallery = [...items, ...state.gallery]
    const { id: modelId, priceVersion } = model
    recordUsage(context, { requestId, model: modelId, costMicrounits, durationMs: 1200, priceVersion })
    const wallet = moveMoney(context, 'charge', {
      cost: costMicrounits,
      referenceType: 'model_request',
      referenceId: requestId,
      description: `文生图 ×${imageCount}`,
    })
    return { requestId, items, usage: { costMicrounits, imageCount }, wallet }
  }

  /** Puts the edited final form of a work into the relay box, once. */
  function syncFinalImage(work: GalleryImage | VideoItem, url: unknown): GalleryImage {
    // The size first: a long text need not be looked through to be refused.
    if (typeof url !== 'string' || dataUrlByteSize(url) > MAX_FINAL_IMAGE_BYTES || !FINAL_IMAGE.test(url)) {
      throw refusal(400, 'INVALID_IMAGE', '最终图片无效或超过大小上限')
    }
    const known = state.gallery.find(image => image.sourceImageId === work.id && image.url === url)
    if (known) return known

    const image: GalleryImage = {
      ...work,
      id: randomUuid(),
      sourceImageId: work.id,
      url,
      createdAt: nowText(),
      syncedAt: nowText(),
      expiresAt: hoursFromNow(DEMO_IMAGE_SYNCED_HOURS),
    }
    state.gallery = [image, ...state.gallery]
    return image
  }

  const contentRequest = (imageId: string) => ({ url: `mock://images/${imageId}/content`, headers: {} })

  return {
    images: {
      generate: (body, key) =>
        idempotent('images.generate', key, body, async () => {
          purgeExpiredWorks(state, clock.now())
          return generate(body, await begin('images.generate'))
        }),

      list: query =>
        read(
          () => {
            purgeExpiredWorks(state, clock.now())
            return pageByCreatedAt(state.gallery, query, 4)
          },
          { emptyValue: EMPTY_PAGE },
        ),

      content: contentOf,

      async openContent(imageId) {
        const blob = await contentOf(imageId)
        return { declaredSize: blob.size, read: async () => blob, discard: async () => {} }
      },

      contentRequest,
      refreshedContentRequest: async imageId => contentRequest(imageId),

      sync: (imageId, body) =>
        write(() => {
          const work = currentWork(imageId)
          if (!work) throw imageNotFoundError()
          if (body) return syncFinalImage(work, body.finalImageDataUrl)
          if (work.syncedAt === null) {
            work.syncedAt = nowText()
            work.expiresAt = hoursFromNow(DEMO_IMAGE_SYNCED_HOURS)
          }
          return work
        }),

      remove: imageId =>
        write(() => {
          if (!currentWork(imageId)) throw notFoundError('图片')
          const isOther = ({ id }: { id: string }) => id !== imageId
          state.gallery = state.gallery.filter(isOther)
          state.videos = state.videos.filter(isOther)
        }),
    },
  } satisfies Pick<QichuanApi, 'images'>
}
