/** Adds what the application uses and some browsers lack that it runs in: Chrome before 120, Safari before 17. */
export function installStandIns(): void {
  URL.canParse ??= (address, base) => {
    try {
      return Boolean(new URL(address, base))
    } catch {
      return false
    }
  }
}
