/*
 * Serves the video API from the demo state. Most reads go through `read`, with an empty value for
 * lists, and the costly calls shown here run `begin` and then `write` inside `idempotent`. The
 * work on tasks, storyboards and films is left to the modules under `works`; listing and samples
 * are handled here.
 */
import type { QichuanApi } from '../../core/api/QichuanApi'
import type { AdminVideoSample, VideoSample } from '../../core/api/types'
import type { DemoContext } from '../engine/context'
import { notFoundError } from '../engine/errors'
import { compareText, EMPTY_PAGE, pageByCreatedAt } from '../engine/paging'
import { mediaFile } from '../media/clip'
import { purgeExpiredWorks } from '../shared/works'
import { composeFilm, pollFilm } from './works/composing'
import { createStoryboard } from './works/storyboard'
import { videoTaskOperations } from './works/videoTasks'

const SAMPLE_MEDIA = { video: 'videoUrl', poster: 'posterUrl', ref: 'refUrl' } as const

const isPublished = ({ status }: AdminVideoSample) => status === 'published'

/** A sample as its viewers see it. */
function sampleView(sample: AdminVideoSample): VideoSample {
  // Takes out what viewers must not see and passes on the rest, so a new field of the admin record
  // reaches them unless it is named here.
  const { videoUrl, posterUrl, refUrl, status, sortOrder, updatedAt, ...record } = sample
  const { videoMime, videoBytes, posterMime, posterBytes, refMime, refBytes, ...shown } = record
  return { ...shown, videoUrl: videoUrl ?? '', posterUrl: posterUrl ?? null, refUrl: refUrl ?? null }
}

/** Videos, series of shots and the films made of them. */
export function createVideosDomain(context: DemoContext) {
  const { state, clock, read, write, begin, idempotent } = context
  return {
    videos: {
      ...videoTaskOperations(context),

      list: query =>
        read(
          () => {
            // Runs before the page is cut, so that expired videos neither appear nor take up
            // places.
            purgeExpiredWorks(state, clock.now())
            return pageByCreatedAt(state.videos, query, 4)
          },
          { emptyValue: EMPTY_PAGE },
        ),

      // Equal sort orders put the newer sample first. `filter` makes a new array, so sorting
      // leaves the stored order alone.
      samples: () =>
        read(
          () =>
            state.videoSamples
              .filter(isPublished)
              .sort((a, b) => a.sortOrder - b.sortOrder || compareText(b.createdAt, a.createdAt))
              .map(sampleView),
          { emptyValue: [] },
        ),

      async sampleContent(sampleId, kind) {
        await begin('videos.sampleContent')
        const url = state.videoSamples.filter(isPublished).find(({ id }) => id === sampleId)?.[
          SAMPLE_MEDIA[kind]
        ]
        // Covers an unknown sample, an unpublished one and one without this medium alike.
        if (!url) throw notFoundError('样品')
        return mediaFile(url)
      },

      storyboard: (body, key) =>
        idempotent('videos.storyboard', key, body, async () => {
          await begin('videos.storyboard')
          return write(() => createStoryboard(context, body))
        }),

      series: () => read(() => state.videoSeries, { emptyValue: [] }),

      // The series id is part of the compared request, so one key cannot stand for the same shots
      // in two series.
      compose: (seriesId, body, key) =>
        idempotent('videos.compose', key, { seriesId, ...body }, async () => {
          await begin('videos.compose')
          return write(() => composeFilm(context, seriesId, body))
        }),

      // Polling is what moves a film on, so this read can change the state and the number of calls
      // matters.
      composeTask: taskId => read(() => ({ task: pollFilm(context, taskId) })),

      composeTasks: query =>
        read(
          () =>
            pageByCreatedAt(
              state.composeTasks.map(({ task }) => task),
              query,
            ),
          { emptyValue: EMPTY_PAGE },
        ),
    },
  } satisfies Pick<QichuanApi, 'videos'>
}
