const SAMPLE_RATE = 8_000
const SAMPLES = 800
const HEADER_BYTES = 44

/** A struck string: a fundamental and its octave that fade at once. */
function sampleAt(index: number): number {
  const time = index / SAMPLE_RATE
  const attack = Math.min(1, time / 0.004)
  const fade = (1 - index / SAMPLES) ** 2
  const wave = 0.7 * Math.sin(2 * Math.PI * 587.33 * time) + 0.3 * Math.sin(2 * Math.PI * 1174.66 * time)
  return 0.6 * attack * fade * wave
}

/** A tenth of a second as an uncompressed WAV file: one channel, 16 bits. */
function toneFile(): Uint8Array {
  const file = new DataView(new ArrayBuffer(HEADER_BYTES + 2 * SAMPLES))
  const text = (at: number, letters: string) => {
    for (let i = 0; i < letters.length; i++) file.setUint8(at + i, letters.charCodeAt(i))
  }
  text(0, 'RIFF')
  file.setUint32(4, file.byteLength - 8, true)
  text(8, 'WAVEfmt ')
  file.setUint32(16, 16, true)
  file.setUint16(20, 1, true)
  file.setUint16(22, 1, true)
  file.setUint32(24, SAMPLE_RATE, true)
  file.setUint32(28, 2 * SAMPLE_RATE, true)
  file.setUint16(32, 2, true)
  file.setUint16(34, 16, true)
  text(36, 'data')
  file.setUint32(40, 2 * SAMPLES, true)
  for (let i = 0; i < SAMPLES; i++) {
    file.setInt16(HEADER_BYTES + 2 * i, Math.round(32_767 * sampleAt(i)), true)
  }
  return new Uint8Array(file.buffer)
}

/** The audio of every demo voice. */
export const DEMO_VOICE_CLIP = `data:audio/wav;base64,${btoa(String.fromCharCode(...toneFile()))}`
