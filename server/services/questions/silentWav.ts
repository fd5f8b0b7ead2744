/** A silent WAV file. */
export function silentWav(seconds: number) {
  const rate = 8000
  const length = seconds * rate
  const head = Buffer.alloc(44)
  head.write('RIFF')
  // The size leaves out the first 8 of the head's 44 bytes.
  head.writeUInt32LE(36 + length, 4)
  head.write('WAVEfmt ', 8)
  head.writeUInt32LE(16, 16)
  // PCM, one channel.
  head.writeUInt16LE(1, 20)
  head.writeUInt16LE(1, 22)
  head.writeUInt32LE(rate, 24)
  head.writeUInt32LE(rate, 28)
  head.writeUInt16LE(1, 32)
  head.writeUInt16LE(8, 34)
  head.write('data', 36)
  head.writeUInt32LE(length, 40)
  // Samples of 8 bits are unsigned, so silence is their middle, 128, not 0.
  return Buffer.concat([head, Buffer.alloc(length, 128)])
}
