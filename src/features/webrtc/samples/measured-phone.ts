/**
 * A phone without any view, for measurements: it answers whoever calls, and sends a steady tone, so that its page can
 * tell to the millisecond when somebody is heard and when no longer.
 */
import type { AllCallMedia } from '../contract/media';
import { openBarePhone } from './bare-phone';

const audio = new AudioContext();
const tone = audio.createOscillator();
tone.start();

const openMicrophone = navigator.mediaDevices.getUserMedia.bind(navigator.mediaDevices);

/** Takes as long as a microphone does. */
const speak = async () => {
  const microphone = await openMicrophone({ audio: true });
  for (const track of microphone.getTracks()) track.stop();
  const destination = audio.createMediaStreamDestination();
  tone.connect(destination);
  return destination.stream;
};
navigator.mediaDevices.getUserMedia = speak;

const now = () => performance.timeOrigin + performance.now();

const steady = 50;

/** Tells when the stream is next heard, and when next silent. */
function listen(stream: MediaStream): (heard: boolean) => Promise<number> {
  const analyser = audio.createAnalyser();
  analyser.fftSize = 256;
  audio.createMediaStreamSource(stream).connect(analyser);
  const samples = new Float32Array(analyser.fftSize);
  return async (heard) => {
    const isHeard = () => {
      analyser.getFloatTimeDomainData(samples);
      return samples.some((sample) => Math.abs(sample) > 0.01);
    };
    // A busy machine drops a few milliseconds of sound now and then.
    let since = Number.POSITIVE_INFINITY;
    while (now() - since < steady) {
      await new Promise((resolve) => setTimeout(resolve, 1));
      since = isHeard() === heard ? Math.min(since, now()) : Number.POSITIVE_INFINITY;
    }
    return since;
  };
}

async function open(user: string) {
  const { phone, media, device, onRinging } = await openBarePhone(user, 'secret');
  onRinging((id) => void phone.answerCall(id, 'Audio'));

  /** Of the call that has just begun. */
  const farEnd = async () => {
    const isHere = ({ callMedia, currentUserMediaConsumerId: id = 0 }: AllCallMedia) =>
      !!callMedia.get(id)?.remote?.media?.audioTrack;
    const { callMedia, currentUserMediaConsumerId: id = 0 } =
      await media.callMedia.allCallMedia.awaitChecked(isHere);
    return listen(callMedia.get(id)!.remote!.media!.audioTrack!.stream!);
  };
  let ear: ReturnType<typeof listen>;
  const current = () => phone.calls.value!.find(({ terminated }) => !terminated)!.webrtcCallId;
  return {
    async dial(targetNumber: string): Promise<number> {
      const start = now();
      void phone.makeCall(device, { routeId: 0, targetNumber, type: 'Audio' });
      ear = await farEnd();
      return (await ear(true)) - start;
    },
    async hear(): Promise<void> {
      ear = await farEnd();
      await ear(true);
    },
    silence: () => ear(false),
    mute(): number {
      media.userMedia.setLocalMute(current(), true);
      return now();
    },
    hangUp: () => phone.hangup(current(), 'measured'),
  };
}

/** As little as browsers need to talk to each other, within one page. */
async function bare(): Promise<{ readonly dial: number; readonly mute: number }> {
  const start = now();
  const [caller, called] = [new RTCPeerConnection(), new RTCPeerConnection()];
  caller.onicecandidate = ({ candidate }) => called.addIceCandidate(candidate);
  called.onicecandidate = ({ candidate }) => caller.addIceCandidate(candidate);
  const { promise, resolve } = Promise.withResolvers<MediaStream>();
  called.ontrack = ({ track }) => resolve(new MediaStream([track]));
  const [track] = (await speak()).getTracks();
  caller.addTrack(track!);
  await caller.setLocalDescription();
  await called.setRemoteDescription(caller.localDescription!);
  await called.setLocalDescription();
  await caller.setRemoteDescription(called.localDescription!);
  const stream = await promise;
  const element = new Audio();
  element.srcObject = stream;
  void element.play();
  const ear = listen(stream);
  const heard = await ear(true);
  const muted = now();
  track!.enabled = false;
  const silent = await ear(false);
  for (const connection of [caller, called]) connection.close();
  return { dial: heard - start, mute: silent - muted };
}

const measured = { open, bare };
export type Measured = typeof measured;
Object.assign(globalThis, { measured });
