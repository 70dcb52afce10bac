import type { Wallet } from './billing'

export interface GalleryImage {
  id: string
  url: string
  prompt: string
  modelId: string
  /** Width, the letter x and height. */
  size: string
  costMicrounits: number
  createdAt: string
  /** When it moved to the relay box. */
  syncedAt: string | null
  /** Old pictures have none. */
  expiresAt?: string
  /** The picture it was edited from. */
  sourceImageId?: string | null
  kind?: string
}

export interface ImageGeneration {
  requestId: string
  items: GalleryImage[]
  usage: { costMicrounits: number; imageCount: number }
  wallet: Wallet
}

/** A picture whose size is known before its bytes are read. Call either `read` or `discard`, once. */
export interface ImageContentHandle {
  readonly declaredSize: number | null
  read(): Promise<Blob>
  discard(): Promise<void>
}

/** What a downloader outside the page needs to fetch a picture. */
export interface ImageContentRequest {
  url: string
  headers: Record<string, string>
}

/** States of a video task, a film in the making and a document job. */
export const TASK_STATUSES = ['processing', 'succeeded', 'failed'] as const
export type TaskStatus = (typeof TASK_STATUSES)[number]

export const VIDEO_RATIOS = ['16:9', '9:16', '1:1', '4:3', '3:4', '21:9', 'adaptive'] as const
export type VideoRatio = (typeof VIDEO_RATIOS)[number]

export interface VideoItem {
  id: string
  url: string
  kind: 'video'
  prompt: string
  modelId: string
  /** The server's label: a ratio, a resolution or a length. */
  size: string
  costMicrounits: number
  createdAt: string
  syncedAt: string | null
  expiresAt: string
}

export interface VideoTask {
  id: string
  status: TaskStatus
  modelId: string
  prompt: string
  seconds: number
  generateAudio: boolean
  /** Null for the model's default. */
  ratio: VideoRatio | null
  /** A reference picture was used. */
  fromImage: boolean
  seriesId: string | null
  shotIndex: number | null
  /** Held while the task runs. */
  estimatedCostMicrounits: number
  /** In percent, below 100; gone once the task has ended. */
  progress?: number
  createdAt: string
  completedAt: string | null
  /** Known once the task is settled. */
  costMicrounits?: number
  errorMessage?: string | null
  video?: VideoItem
}

export interface VideoTaskResult {
  task: VideoTask
  /** Present when the task was settled. */
  wallet?: Wallet
}

export interface VideoReference {
  id: string
  expiresAt: string
}

export type VideoSampleMode = 'text_to_video' | 'video_ref'
export type VideoSampleMedium = 'video' | 'poster' | 'ref'

export interface VideoSample {
  id: string
  title: string
  prompt: string
  mode: VideoSampleMode
  modelId: string | null
  modelDisplayName: string
  durationSeconds: number
  ratio: VideoRatio | null
  generateAudio: boolean
  videoUrl: string
  posterUrl: string | null
  refUrl: string | null
  createdAt: string
}

export interface StoryboardShot {
  prompt: string
  line: string
}

export interface StoryboardResult {
  seriesId: string
  title: string
  /** The characters as every shot describes them. */
  characterCard: string
  shots: StoryboardShot[]
  costMicrounits: number
  wallet: Wallet
}

export interface VideoSeries {
  id: string
  title: string
  story: string
  characterCard: string
  createdAt: string
}

/** Joins finished shots into one film. */
export interface ComposeTask {
  id: string
  seriesId: string
  status: TaskStatus
  shotTaskIds: string[]
  dubbed: boolean
  dubCharCount: number
  createdAt: string
  completedAt: string | null
  dubCostMicrounits?: number
  video?: VideoItem
  errorMessage?: string | null
}

export interface DocFile {
  id: string
  name: string
  byteSize: number
  expiresAt: string
}

/** Changed paragraph by paragraph, or written anew. */
export type DocJobMode = 'inplace' | 'rewrite'

export interface DocJob {
  id: string
  mode: DocJobMode
  status: TaskStatus
  fileId: string
  fileName: string
  modelId: string
  progress: { done: number; total: number }
  /** How many paragraphs changed. */
  changedNodes: number
  /** The result fields are null until the job has succeeded. */
  costMicrounits: number | null
  resultFileId: string | null
  resultName: string | null
  resultMime: string | null
  resultBytes: number | null
  errorMessage: string | null
  createdAt: string
  completedAt: string | null
}

export interface DocJobResult {
  job: DocJob
  /** Present once the result exists. */
  wallet?: Wallet
}

export interface Transcription {
  text: string
  model: string
}
