import './worldTheme.css'

/** The worlds of the metaphysics hall: 星穹, 朱砂 and 琉璃暖. */
export type World = 'xing' | 'zhu' | 'hun'

/** Dresses the whole page in a world, or in none. */
export function setWorldTheme(world: World | null): void {
  if (world) document.documentElement.dataset.world = world
  else delete document.documentElement.dataset.world
}

export const hasWorldTheme = (): boolean => document.documentElement.dataset.world !== undefined
