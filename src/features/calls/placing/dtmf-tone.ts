import { getSinkId, type MediaDevice } from '#features/webrtc/contract/media';
import { getLogger } from '#foundation/contract/logging';

const log = getLogger('DtmfTonePlayer');

const rows = [697, 770, 852, 941];
const columns = [1209, 1336, 1477];
const keys = ['123', '456', '789', '*0#'];
const seconds = 0.4;

/** The two tones of a key, one for its row and one for its column. */
export function dtmfFrequencies(key: string): readonly number[] {
  const row = key.length === 1 ? keys.findIndex((line) => line.includes(key)) : -1;
  return row < 0 ? [] : [rows[row]!, columns[keys[row]!.indexOf(key)]!];
}

/** Lets the user hear the key that was sent; several sound side by side. */
export async function playTone(
  key: string,
  context: AudioContext,
  device: MediaDevice | undefined,
): Promise<void> {
  const frequencies = dtmfFrequencies(key);
  if (!frequencies.length) return;
  const output = new MediaStreamAudioDestinationNode(context);
  const volume = new GainNode(context, { gain: 0.04 });
  volume.connect(new BiquadFilterNode(context, { type: 'lowpass', frequency: 8000 })).connect(output);
  const element = new Audio();
  element.srcObject = output.stream;
  try {
    if (getSinkId(device)) await element.setSinkId(getSinkId(device));
    await element.play();
    const ends = frequencies.map((frequency) => {
      const tone = new OscillatorNode(context, { frequency });
      tone.connect(volume);
      tone.start();
      tone.stop(context.currentTime + seconds);
      return new Promise((resolve) => tone.addEventListener('ended', resolve));
    });
    await Promise.all(ends);
  } catch (error) {
    log.reason('Playing a tone', error, { logErrorAsWarn: true })();
  } finally {
    element.pause();
    element.srcObject = null;
    volume.disconnect();
  }
}
