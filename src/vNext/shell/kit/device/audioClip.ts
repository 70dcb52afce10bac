/** The one clip that the application plays at a time. */
let active: { readonly clip: HTMLAudioElement; readonly onEnd: (() => void) | undefined } | null = null

/**
 * A player for a clip that has yet to come. Some seconds after a press Safari lets nothing speak but what the press
 * itself has loaded: to be called before anything is waited for.
 */
export function readyPlayer(): HTMLAudioElement {
  const player = new Audio()
  player.load()
  return player
}

/** Plays a clip in place of the one that plays now; `onEnd` runs once, however the clip comes to its end. */
export function playAudioClip(url: string, onEnd?: () => void, clip = new Audio()): HTMLAudioElement {
  stopAudioClip()
  clip.src = url
  const stop = () => stopAudioClip(clip)
  active = { clip, onEnd }
  clip.onended = stop
  // The device pauses it too: for a phone call, or when the headphones are pulled out.
  clip.onpause = stop
  clip.play().catch(stop)
  return clip
}

/** Stops the given clip if it still plays; without one, whatever plays. */
export function stopAudioClip(clip?: HTMLAudioElement): void {
  if (!active || (clip && clip !== active.clip)) return
  const { clip: playing, onEnd } = active
  playing.onended = null
  playing.onpause = null
  active = null
  playing.pause()
  playing.currentTime = 0
  onEnd?.()
}
