const VOICE_LABELS: ReadonlyMap<string, string> = new Map([
  ['alex', '男声·沉稳'],
  ['anna', '女声·清亮'],
  ['benjamin', '男声·温润'],
])

/** The text key of a voice; one without a name goes by its id. */
export const voiceLabel = (voiceId: string): string => VOICE_LABELS.get(voiceId) ?? voiceId
