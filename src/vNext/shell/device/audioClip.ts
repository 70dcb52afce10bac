// One clip plays at a time in the whole application.
let active: { readonly clip: HTMLAudioElement; readonly onEnd: (() => void) | undefined } | null = null

/** Stops what plays and plays this; `onEnd` is called once, however the clip ends. */
export function playAudioClip(url: string, onEnd?: () => void): HTMLAudioElement {
  stopAudioClip()
  const clip = new Audio(url)
  active = { clip, onEnd }
  clip.onended = () => {
    if (active?.clip !== clip) return
    active = null
    onEnd?.()
  }
  // Stopping a clip that is no longer the active one does nothing: whoever stopped it has told its owner.
  clip.play().catch(() => stopAudioClip(clip))
  return clip
}

/** Without a clip it stops whatever plays. */
export function stopAudioClip(clip?: HTMLAudioElement): void {
  if (!active || (clip && clip !== active.clip)) return
  const stopped = active
  active = null
  stopped.clip.onended = null
  stopped.clip.onpause = null
  stopped.clip.pause()
  stopped.clip.currentTime = 0
  stopped.onEnd?.()
}
