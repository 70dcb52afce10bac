import { describe, expect, it } from 'vitest'
import type { TaskStatus, VideoTask } from '../../../core/api/types'
import { latestShotTasks, seriesSlotOfTask } from './seriesShots'

const take = (id: string, shotIndex: number | null, status: TaskStatus = 'succeeded'): VideoTask => ({
  ...{ id, shotIndex, status, seriesId: 'series', modelId: 'm', prompt: '', seconds: 4 },
  ...{ generateAudio: true, ratio: null, fromImage: false, estimatedCostMicrounits: 0 },
  ...{ createdAt: `2026-07-13T12:00:0${id}Z`, completedAt: null },
})

describe('the shots of a series', () => {
  it('takes the last good take of each place, else the last', () => {
    const takes = [
      ...[take('5', 1, 'failed'), take('4', 1), take('3', 1)],
      ...[take('2', 0, 'failed'), take('6', 0, 'processing'), take('1', 2)],
    ]
    expect(latestShotTasks(takes).map(({ id, shotIndex }) => [shotIndex, id])).toEqual([
      [0, '6'],
      [1, '4'],
      [2, '1'],
    ])
  })

  it('counts tasks without a place among themselves alone', () => {
    const takes = [take('4', null), take('2', null), take('1', 0, 'failed'), take('3', 2)]
    expect(latestShotTasks(takes).map(({ id, shotIndex }) => [shotIndex, id])).toEqual([
      [0, '2'],
      [1, '4'],
      [2, '3'],
    ])
    expect(takes.map(task => seriesSlotOfTask(task, takes)?.shotIndex)).toEqual([1, 0, 0, 2])
  })

  it('knows no place for a task of its own, or one that it has not seen', () => {
    expect(seriesSlotOfTask({ ...take('1', 3), seriesId: null }, [])).toBeNull()
    expect(seriesSlotOfTask(take('1', null), [])).toBeNull()
  })
})
