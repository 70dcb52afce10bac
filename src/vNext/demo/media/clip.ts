import clip from './clip.mp4?inline'

/** The clip that every demo video plays: VP9, which browsers without licensed codecs play too. */
export const demoVideoDataUrl: string = clip

/** The length of the file, for records that state it. */
export const DEMO_CLIP_BYTES = 40_960
