export type PromiseQueue = <T>(task: () => T | Promise<T>) => Promise<T>

/** A function that runs the tasks it is given one after the other, also when an earlier one failed. */
export function createPromiseQueue(): PromiseQueue {
  let last: Promise<unknown> = Promise.resolve()
  return task => {
    const run = last.then(task)
    last = run.catch(() => {
      // The caller of that task has the failure; the next task starts all the same.
    })
    return run
  }
}
