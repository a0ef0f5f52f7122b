/** Makes the tones of calls anew, after a line was changed here: `node tools/sounds.ts`. */
import { mkdirSync, writeFileSync } from 'node:fs';

interface Note {
  readonly seconds: number;
  /** Glides from the first pitch to the last; without one it is a pause. */
  readonly hertz?: readonly [from: number, to: number];
}

const rate = 8000;
const fade = 0.01;
const tone = 425;
const pause = (seconds: number): Note => ({ seconds });
const steady = (seconds: number): Note => ({ seconds, hertz: [tone, tone] });
const note = (hertz: number, seconds = 0.16): Note => ({ seconds, hertz: [hertz, hertz] });

const sounds: Record<string, readonly Note[]> = {
  // Rings at the other side; played in a loop.
  freizeichen: [steady(1), pause(4)],
  // Rings here, until somebody answers; calm enough to be heard all day.
  klingelton: [note(587), note(740), note(880, 0.3), pause(0.12), note(740), note(880, 0.36), pause(2.2)],
  besetzt: [steady(0.48), pause(0.48), steady(0.48), pause(0.48), steady(0.48)],
  // Somebody else calls during a talk.
  anklopfen: [steady(0.2), pause(0.2), steady(0.2), pause(3)],
  // A chat message.
  nachricht: [note(880, 0.09), note(1175, 0.22)],
  callended: [{ seconds: 0.12, hertz: [620, 600] }, pause(0.03), { seconds: 0.22, hertz: [440, 400] }],
};

function samplesOf({ seconds, hertz }: Note): number[] {
  let phase = 0;
  return Array.from({ length: seconds * rate }, (_, i) => {
    if (!hertz) return 0;
    const time = i / rate;
    phase += (2 * Math.PI * (hertz[0] + ((hertz[1] - hertz[0]) * time) / seconds)) / rate;
    // A tone that begins or ends at once clicks.
    const loud = Math.min(1, time / fade, (seconds - time) / fade);
    return Math.round(Math.sin(phase) * loud * 0.25 * 0x7fff);
  });
}

/** One channel of 16 bits. */
function wave(samples: readonly number[]): Buffer {
  const data = Buffer.from(Int16Array.from(samples).buffer);
  const head = Buffer.alloc(44);
  head.write('RIFF');
  head.writeUInt32LE(36 + data.length, 4);
  head.write('WAVEfmt ', 8);
  for (const [value, at] of [
    [16, 16],
    [rate, 24],
    [rate * 2, 28],
  ] as const)
    head.writeUInt32LE(value, at);
  for (const [value, at] of [
    [1, 20],
    [1, 22],
    [2, 32],
    [16, 34],
  ] as const)
    head.writeUInt16LE(value, at);
  head.write('data', 36);
  head.writeUInt32LE(data.length, 40);
  return Buffer.concat([head, data]);
}

const folder = 'src/assets/base/general/sound-files';
mkdirSync(folder, { recursive: true });
for (const [name, notes] of Object.entries(sounds)) {
  writeFileSync(`${folder}/${name}.wav`, wave(notes.flatMap(samplesOf)));
}
