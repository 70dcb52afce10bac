import { loadNativeSse } from '../../core/device/nativeSse'

/** Tells the styles how much of the screen's top the iPhone keeps for itself; runs as long as the page. */
export function startSafeAreaSync(): void {
  const sync = () => {
    loadNativeSse()
      .then(async shell => {
        const top = (await shell.getSafeArea?.())?.top
        if (top === undefined || !Number.isFinite(top) || top < 0) return
        document.documentElement.style.setProperty('--qc-safe-top', `${Math.round(top)}px`)
      })
      .catch(() => {
        // The styles have a value of their own.
      })
  }
  sync()
  window.addEventListener('resize', sync)
  window.addEventListener('orientationchange', sync)
}
