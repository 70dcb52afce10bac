import type { GalleryImage, VideoItem } from '../../../core/api/types'
import { DEMO_CLIP } from '../../media/clip'
import { demoPicture, type Picture } from '../../media/pictures'
import type { WorksSlice } from '../types'
import { demoTimeFromLoad } from './loadTime'

interface ImageSeed {
  id: string
  prompt: string
  size: string
  picture: Picture
  /** Hours from loading, here and below. */
  created: number
  expires: number
  isSynced: boolean
}

/** The first one expires 36 minutes into the visit. */
const imageSeeds: readonly ImageSeed[] = [
  {
    id: 'img-demo-001',
    prompt: '清晨的江南水乡，乌篷船穿过石桥，薄雾贴着水面，白墙黛瓦倒映其中，淡彩水墨',
    size: '1024x1024',
    picture: 'town',
    created: -23.4,
    expires: 0.6,
    isSynced: false,
  },
  {
    id: 'img-demo-002',
    prompt: '雪后山顶的观星台，银河横过夜空，一盏橘色的小灯亮着，长曝光摄影',
    size: '1024x768',
    picture: 'galaxy',
    created: -14,
    expires: 58,
    isSynced: true,
  },
  {
    id: 'img-demo-003',
    prompt: '窗台上打盹的橘猫，身后是下着雨的老街，暖色台灯，胶片质感',
    size: '768x1024',
    picture: 'cat',
    created: -67,
    expires: 5,
    isSynced: true,
  },
]

function makeDemoImage(seed: ImageSeed, loadedAt: number): GalleryImage {
  const createdAt = demoTimeFromLoad(loadedAt, seed.created)
  return {
    id: seed.id,
    url: demoPicture(seed.picture),
    prompt: seed.prompt,
    modelId: 'nano-banana',
    size: seed.size,
    costMicrounits: 300_000,
    createdAt,
    syncedAt: seed.isSynced ? createdAt : null,
    expiresAt: demoTimeFromLoad(loadedAt, seed.expires),
  }
}

const makeDemoVideo = (loadedAt: number): VideoItem => ({
  id: 'vid-demo-001',
  url: DEMO_CLIP,
  kind: 'video',
  prompt: '黄昏的河面，水流绕过一块石头向前，远山只剩轮廓，落日缓缓沉下去，镜头固定',
  modelId: 'sd_2.0_special_720p',
  size: '4s',
  costMicrounits: 3_000_000,
  createdAt: demoTimeFromLoad(loadedAt, -6),
  syncedAt: null,
  expiresAt: demoTimeFromLoad(loadedAt, 18),
})

export const workSeeds = (now: number): WorksSlice => ({
  gallery: imageSeeds.map(seed => makeDemoImage(seed, now)),
  videos: [makeDemoVideo(now)],
  videoTasks: [],
  videoRefs: [],
  videoSeries: [],
  composeTasks: [],
})
