/*
 * Holds the seeds for suggestion chips and video samples. The short CHIPS entries are expanded
 * once, when the module loads, into full suggestion records; the video samples are written out
 * over a common set of clip fields. contentSeeds then puts both into one slice of the state. The
 * dates are fixed, so nothing here depends on when the demo is opened.
 */
import type { AdminVideoSample, Suggestion } from '../../../core/api/types'
import { DEMO_CLIP, DEMO_CLIP_BYTES } from '../../media/clip'
import type { ContentSlice } from '../types'

type Chip = Pick<Suggestion, 'category' | 'text'> & { prompt?: string }

/** Chips without a prompt ask their own text. */
const CHIPS: readonly Chip[] = [
  { category: 'chat', text: '周末两天，带爸妈去哪里走走' },
  { category: 'chat', text: '用买菜的例子讲明白复利' },
  { category: 'chat', text: '陪我练十分钟英语口语' },
  { category: 'chat', text: '冰箱里有番茄、鸡蛋和豆腐，今晚做什么' },
  { category: 'chat', text: '讲一个三分钟的睡前故事' },
  { category: 'write', text: '写一封请假两天的邮件' },
  { category: 'write', text: '给新开的咖啡馆想十个名字' },
  { category: 'write', text: '写一段好友婚礼上的祝词' },
  {
    category: 'image',
    text: '生成一张水墨山水壁纸',
    prompt:
      '手机壁纸，竖幅水墨山水。近处一叶小舟泊在浅滩，中景云雾缠着松林，远山只剩淡淡几笔；大面积留白，宣纸纹理，青灰与赭石两色，右下角一枚小小的朱红印章，画面里没有文字',
  },
  {
    category: 'image',
    text: '画一只开书店的狐狸',
    prompt:
      '童书插画：一只戴圆眼镜的狐狸站在旧书店柜台后，正用尾巴给书掸灰。木书架顶到天花板，窗外下着雪，台灯的暖光落在翻开的地图册上；水彩加彩铅，笔触柔和，视线与狐狸齐平',
  },
  {
    category: 'video',
    text: '拍一段海边日出',
    prompt:
      '海边日出，固定机位慢慢推近。浪花漫过黑色礁石又退下去，天色从青灰转成橘红，太阳在第四秒露出海平线，一只海鸥横穿画面；电影质感，浅景深，真实的海浪节奏',
  },
  {
    category: 'video',
    text: '拍一段咖啡拉花的特写',
    prompt:
      '咖啡拉花特写，俯拍。奶泡从银色拉花缸细细注入深色咖啡，手腕轻轻摆动，叶子的纹路一层层展开，最后一提收成叶尖；晨光从左侧窗户照进来，木桌面，热气缓缓上升，镜头稳定',
  },
]

/**
 * A chip without a prompt gets null here, not a copy of its text.
 */
const suggestions = CHIPS.map(({ prompt = null, ...chip }, index): Suggestion => {
  // Months count from 0, so 6 is July. The index serves as the minute, which gives each chip its
  // own time in list order: 08:00 UTC for the first, 08:11 for the twelfth.
  const createdAt = new Date(Date.UTC(2026, 6, 29, 8, index)).toISOString()
  return {
    id: `sug-demo-${String(index + 1).padStart(2, '0')}`,
    ...chip,
    prompt,
    source: 'manual',
    status: 'active',
    startsAt: null,
    endsAt: null,
    createdByUserId: null,
    createdAt,
    updatedAt: createdAt,
  }
})

/**
 * Both samples play the same clip, so its type and size are stated once. The size has to match the
 * clip's real byte length, which the state tests check for the first sample.
 */
const CLIP_FIELDS = {
  videoUrl: DEMO_CLIP,
  videoMime: 'video/mp4',
  videoBytes: DEMO_CLIP_BYTES,
  posterUrl: null,
  posterMime: null,
  posterBytes: null,
  refMime: null,
  refBytes: null,
} satisfies Partial<AdminVideoSample>

const videoSamples: readonly AdminVideoSample[] = [
  {
    ...CLIP_FIELDS,
    id: 'vsm-demo-01',
    title: '黄昏，水绕石行',
    prompt:
      '黄昏的河面，水流从左向右，绕过中央一块圆石后重新合拢。远处三层山影，落日贴着山脊缓缓下沉，水面浮着碎金般的反光；固定机位，色调青灰带一点暖黄，节奏舒缓',
    mode: 'text_to_video',
    modelId: 'sd_2.0_special_720p',
    modelDisplayName: '标准 720p',
    durationSeconds: 8,
    ratio: '16:9',
    generateAudio: false,
    refUrl: null,
    status: 'published',
    sortOrder: 1,
    createdAt: '2026-08-15T02:00:00.000Z',
    updatedAt: '2026-08-15T02:00:00.000Z',
  },
  {
    ...CLIP_FIELDS,
    id: 'vsm-demo-02',
    title: '照着参考片换成夜景',
    prompt:
      '保持参考视频的构图和水流方向，把时间换成夜里：月亮代替落日，山影更深，水面的反光变成银白，岸边添两点渔火；加上轻轻的流水声和远处的虫鸣',
    mode: 'video_ref',
    modelId: 'sd_2.0_special_720p_with_video_ref',
    modelDisplayName: '720p·视频参考',
    durationSeconds: 5,
    ratio: '16:9',
    generateAudio: true,
    refUrl: DEMO_CLIP,
    status: 'hidden',
    sortOrder: 2,
    createdAt: '2026-08-15T02:01:00.000Z',
    updatedAt: '2026-08-15T02:01:00.000Z',
  },
]

/**
 * The lists are new at each call, but their records are shared with the constants until
 * createDemoState copies them.
 */
export const contentSeeds = (): ContentSlice => ({
  suggestions: [...suggestions],
  suggestionAutogen: { enabled: true, lastSuccessDay: null, lastAttemptAt: null },
  suggestionAutoSeq: 0,
  videoSamples: [...videoSamples],
})
