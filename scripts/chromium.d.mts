/** The program of a browser that can run the tests; null where there is none. */
export function findChromium(): string | null
