/** In samples a second: enough for a voice. */
const RATE = 16_000;

/**
 * A recording that its browser never finished tells no length, and Firefox can't go to a place in it. This is the
 * same sound as a plain file, which has both.
 */
export async function finishRecording(address: string): Promise<Blob> {
  const response = await fetch(address);
  const context = new OfflineAudioContext(1, 1, RATE);
  const sound = await context.decodeAudioData(await response.arrayBuffer());
  // What is too loud goes beyond 1, and would come out on the other side.
  const toSample = (value: number) => Math.max(-1, Math.min(1, value)) * 0x7fff;
  const samples = Int16Array.from(sound.getChannelData(0), toSample);
  return new Blob([headOf(samples), samples], { type: "audio/wav" });
}

function headOf({ byteLength }: Int16Array): Uint32Array<ArrayBuffer> {
  const [riff, wave, format, data] = [0x46464952, 0x45564157, 0x20746d66, 0x61746164];
  // One channel of whole numbers, each of 16 bits.
  const kind = [16, 0x1_0001, RATE, 2 * RATE, 0x10_0002];
  return Uint32Array.of(riff, 36 + byteLength, wave, format, ...kind, data, byteLength);
}
